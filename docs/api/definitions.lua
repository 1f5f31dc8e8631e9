---@meta _
-- What games can use, for editors with the Lua Language Server. `tools/reference.cpp` generates this file.

---@class cc
cc = {}

---@class ccs
ccs = {}

---@class ccui
ccui = {}

---@class sp
sp = {}

---Something that a node does over time, such as moving or fading. An ActionManager starts the action, advances it in each frame, and stops it when it is done.
---@class cc.Action: cc.Ref
cc.Action = {}

---@param target cc.Node
function cc.Action:startWithTarget(target) end

---also called if the action is removed before its end
function cc.Action:stop() end

---@return boolean
function cc.Action:isDone() end

---a copy that isn't running and has no tag
---@return cc.Action|table
function cc.Action:clone() end

---the opposite action; nil if there is none
---@return cc.Action|table
function cc.Action:reverse() end

---nil while the action isn't running
---@return cc.Node|table
function cc.Action:getTarget() end

---nil while the action isn't running
---@param target cc.Node|nil
function cc.Action:setTarget(target) end

---the node on which the action was started
---@return cc.Node|table
function cc.Action:getOriginalTarget() end

---the node on which the action was started
---@param target cc.Node|nil
function cc.Action:setOriginalTarget(target) end

---@return number
function cc.Action:getTag() end

---@param tag number
function cc.Action:setTag(tag) end

---@param time number
function cc.Action:update(time) end

---@param dt number
function cc.Action:step(dt) end

---An action with an end.
---@class cc.FiniteTimeAction: cc.Action
cc.FiniteTimeAction = {}

---in seconds
---@return number
function cc.FiniteTimeAction:getDuration() end

---in seconds
---@param duration number
function cc.FiniteTimeAction:setDuration(duration) end

---An action with a duration. Each step calls `update` with the progress, first with 0 and last with 1.
---@class cc.ActionInterval: cc.FiniteTimeAction
cc.ActionInterval = {}

---@return number
function cc.ActionInterval:getElapsed() end

---@return number
function cc.ActionInterval:getAmplitudeRate() end

---has no effect, because only some grid effects have an amplitude
---@param rate number
function cc.ActionInterval:setAmplitudeRate(rate) end

---Runs another action faster or slower.
---@class cc.Speed: cc.Action
cc.Speed = {}

---nil without an action
---@param action cc.ActionInterval
---@param speed number
---@return cc.Speed
function cc.Speed:create(action, speed) end

---@return cc.ActionInterval|table
function cc.Speed:getInnerAction() end

---@param action cc.ActionInterval|nil
function cc.Speed:setInnerAction(action) end

---@return number
function cc.Speed:getSpeed() end

---@param speed number
function cc.Speed:setSpeed(speed) end

---Moves its target, a layer with the whole game world, so that one node of this world stays in the centre of the window. If the target's parent is elsewhere, for example to show a small view of the world, the centre moves with the parent. The action ends when the followed node leaves the scene. If an update function moves the node, call `follow:step(0)` at its end. Otherwise the view is one frame late, and the node trembles.
---@class cc.Follow: cc.Action
cc.Follow = {}

---With a boundary, only this part of the world can be seen. Nil without a node.
---@param followedNode cc.Node
---@param boundary? {x: number, y: number, width: number, height: number}
---@return cc.Follow
function cc.Follow:create(followedNode, boundary) end

---@return boolean
function cc.Follow:isBoundarySet() end

---@param set boolean
function cc.Follow:setBoudarySet(set) end

---Advances the running actions of all nodes once per frame. It owns the actions, and keeps nodes alive while they have any. Actions may be added and removed at any time, also by other actions. An action that another one starts takes its first step in the same frame, unless the other actions of its node have already taken theirs. If it starts a third action in that step, that one waits for the next frame.
---@class cc.ActionManager: cc.Ref
cc.ActionManager = {}

---@param dt number
function cc.ActionManager:update(dt) end

---Starts an action, or restarts it if it is running. `paused` applies only if the node has no other action.
---@param action cc.Action
---@param target cc.Node
---@param paused boolean
function cc.ActionManager:addAction(action, target, paused) end

function cc.ActionManager:removeAllActions() end

---@param target cc.Node
function cc.ActionManager:removeAllActionsFromTarget(target) end

---@param action cc.Action
function cc.ActionManager:removeAction(action) end

---@param tag number
---@param target cc.Node
function cc.ActionManager:removeActionByTag(tag, target) end

---@param tag number
---@param target cc.Node
---@return cc.Action|table
function cc.ActionManager:getActionByTag(tag, target) end

---@param target cc.Node
---@return number
function cc.ActionManager:getNumberOfRunningActionsInTarget(target) end

---@param target cc.Node
function cc.ActionManager:pauseTarget(target) end

---@param target cc.Node
function cc.ActionManager:resumeTarget(target) end

---returns the nodes whose actions were running
---@return (cc.Node|table)[]
function cc.ActionManager:pauseAllRunningActions() end

---@param targets cc.Node[]
function cc.ActionManager:resumeTargets(targets) end

---@return cc.ActionManager
function cc.ActionManager:new() end

---Runs actions one after the other.
---@class cc.Sequence: cc.ActionInterval
cc.Sequence = {}

---@param actions cc.FiniteTimeAction[]
---@return cc.Sequence
function cc.Sequence:create(actions) end

---@param ... any
---@return cc.Sequence
function cc.Sequence:create(...) end

---Runs actions at the same time.
---@class cc.Spawn: cc.ActionInterval
cc.Spawn = {}

---@param actions cc.FiniteTimeAction[]
---@return cc.Spawn
function cc.Spawn:create(actions) end

---@param ... any
---@return cc.Spawn
function cc.Spawn:create(...) end

---Runs an action several times.
---@class cc.Repeat: cc.ActionInterval
cc.Repeat = {}

---@param action cc.FiniteTimeAction
---@param times number
---@return cc.Repeat
function cc.Repeat:create(action, times) end

---@return cc.FiniteTimeAction|table
function cc.Repeat:getInnerAction() end

---@param action cc.FiniteTimeAction|nil
function cc.Repeat:setInnerAction(action) end

---Repeats an action until it is stopped. Within another action, it runs only once.
---@class cc.RepeatForever: cc.ActionInterval
cc.RepeatForever = {}

---@param action cc.ActionInterval
---@return cc.RepeatForever
function cc.RepeatForever:create(action) end

---@return cc.ActionInterval|table
function cc.RepeatForever:getInnerAction() end

---@param action cc.ActionInterval|nil
function cc.RepeatForever:setInnerAction(action) end

---Runs an action on another node.
---@class cc.TargetedAction: cc.ActionInterval
cc.TargetedAction = {}

---@param target cc.Node
---@param action cc.FiniteTimeAction
---@return cc.TargetedAction
function cc.TargetedAction:create(target, action) end

---@return cc.Node|table
function cc.TargetedAction:getForcedTarget() end

---applies from the next start
---@param target cc.Node|nil
function cc.TargetedAction:setForcedTarget(target) end

---Waits for some seconds, for example between two actions of a Sequence.
---@class cc.DelayTime: cc.ActionInterval
cc.DelayTime = {}

---@param duration number
---@return cc.DelayTime
function cc.DelayTime:create(duration) end

---@class cc.MoveBy: cc.ActionInterval
cc.MoveBy = {}

---@param duration number
---@param offset {x: number, y: number}
---@return cc.MoveBy
function cc.MoveBy:create(duration, offset) end

---Moves its target to a point. If several actions lead a node to different points, the one that started last moves it. This applies to x and y separately: with `y = node:getPositionY()`, a falling node moves aside and goes on falling.
---@class cc.MoveTo: cc.MoveBy
cc.MoveTo = {}

---@param duration number
---@param position {x: number, y: number}
---@return cc.MoveTo
function cc.MoveTo:create(duration, position) end

---Moves its target in jumps.
---@class cc.JumpBy: cc.ActionInterval
cc.JumpBy = {}

---@param duration number
---@param offset {x: number, y: number}
---@param height number
---@param jumps number
---@return cc.JumpBy
function cc.JumpBy:create(duration, offset, height, jumps) end

---@class cc.JumpTo: cc.JumpBy
cc.JumpTo = {}

---@param duration number
---@param position {x: number, y: number}
---@param height number
---@param jumps number
---@return cc.JumpTo
function cc.JumpTo:create(duration, position, height, jumps) end

---Moves along a cubic Bezier curve that begins at the node.
---@class cc.BezierBy: cc.ActionInterval
cc.BezierBy = {}

---`points` contains the two control points and the end point.
---@param duration number
---@param points {x: number, y: number}[]
---@return cc.BezierBy
function cc.BezierBy:create(duration, points) end

---@class cc.BezierTo: cc.BezierBy
cc.BezierTo = {}

---`points` contains the two control points and the end point.
---@param duration number
---@param points {x: number, y: number}[]
---@return cc.BezierTo
function cc.BezierTo:create(duration, points) end

---Moves its target through points, with the same time between them. A tension of 0 gives the widest curves, 1 straight lines.
---@class cc.CardinalSplineTo: cc.ActionInterval
cc.CardinalSplineTo = {}

---@return cc.CardinalSplineTo
function cc.CardinalSplineTo:new() end

---@param duration number
---@param points nil
---@param tension number
---@return boolean
function cc.CardinalSplineTo:initWithDuration(duration, points, tension) end

---@param duration number
---@param points {x: number, y: number}[]
---@param tension number
---@return boolean
function cc.CardinalSplineTo:initWithDuration(duration, points, tension) end

---@return {x: number, y: number}[]
function cc.CardinalSplineTo:getPoints() end

---@param point {x: number, y: number}
function cc.CardinalSplineTo:updatePosition(point) end

---@class cc.CardinalSplineBy: cc.CardinalSplineTo
cc.CardinalSplineBy = {}

---@param duration number
---@param points {x: number, y: number}[]
---@param tension number
---@return cc.CardinalSplineBy
function cc.CardinalSplineBy:create(duration, points, tension) end

---A cardinal spline with a tension of 0.5, which is the usual one.
---@class cc.CatmullRomTo: cc.CardinalSplineTo
cc.CatmullRomTo = {}

---@param duration number
---@param points {x: number, y: number}[]
---@return cc.CatmullRomTo
function cc.CatmullRomTo:create(duration, points) end

---@param duration number
---@param points nil
---@return boolean
function cc.CatmullRomTo:initWithDuration(duration, points) end

---@param duration number
---@param points {x: number, y: number}[]
---@return boolean
function cc.CatmullRomTo:initWithDuration(duration, points) end

---A cardinal spline with a tension of 0.5, which is the usual one.
---@class cc.CatmullRomBy: cc.CardinalSplineBy
cc.CatmullRomBy = {}

---@param duration number
---@param points {x: number, y: number}[]
---@return cc.CatmullRomBy
function cc.CatmullRomBy:create(duration, points) end

---@param duration number
---@param points nil
---@return boolean
function cc.CatmullRomBy:initWithDuration(duration, points) end

---@param duration number
---@param points {x: number, y: number}[]
---@return boolean
function cc.CatmullRomBy:initWithDuration(duration, points) end

---Moves its target by (dx, dy) to both sides, `times` times, and enlarges it by `zoom` percent at each turning point. Other actions on the node go on as usual, and nothing of the shake remains at its end. Meanwhile, the node's position and scale include the shake: if scripts change these, let a parent shake instead.
---@class cc.Shake3D: cc.ActionInterval
cc.Shake3D = {}

---@param duration number
---@param dx number
---@param dy number
---@param zoom number
---@param times number
---@return cc.Shake3D
function cc.Shake3D:create(duration, dx, dy, zoom, times) end

---@param time number
function cc.Shake3D:update(time) end

---Scales its target. One factor applies to all axes; two factors leave the z axis unchanged.
---@class cc.ScaleTo: cc.ActionInterval
cc.ScaleTo = {}

---@param duration number
---@param factor number
---@return cc.ScaleTo
function cc.ScaleTo:create(duration, factor) end

---@param duration number
---@param scaleX number
---@param scaleY number
---@param scaleZ? number
---@return cc.ScaleTo
function cc.ScaleTo:create(duration, scaleX, scaleY, scaleZ) end

---Multiplies the scale of its target.
---@class cc.ScaleBy: cc.ScaleTo
cc.ScaleBy = {}

---@param duration number
---@param factor number
---@return cc.ScaleBy
function cc.ScaleBy:create(duration, factor) end

---@param duration number
---@param scaleX number
---@param scaleY number
---@param scaleZ? number
---@return cc.ScaleBy
function cc.ScaleBy:create(duration, scaleX, scaleY, scaleZ) end

---@class cc.SkewTo: cc.ActionInterval
cc.SkewTo = {}

---@param duration number
---@param skewX number
---@param skewY number
---@return cc.SkewTo
function cc.SkewTo:create(duration, skewX, skewY) end

---@class cc.SkewBy: cc.SkewTo
cc.SkewBy = {}

---@param duration number
---@param skewX number
---@param skewY number
---@return cc.SkewBy
function cc.SkewBy:create(duration, skewX, skewY) end

---Rotates its target to an angle in degrees, in the shorter direction. For whole turns, use RotateBy.
---@class cc.RotateTo: cc.ActionInterval
cc.RotateTo = {}

---@param duration number
---@param angle number
---@return cc.RotateTo
function cc.RotateTo:create(duration, angle) end

---@param duration number
---@param angleX number
---@param angleY number
---@return cc.RotateTo
function cc.RotateTo:create(duration, angleX, angleY) end

---Adds an angle in degrees to the rotation of its target. If the rotation has reached four million degrees, the action first subtracts whole turns, so that it stays smooth.
---@class cc.RotateBy: cc.ActionInterval
cc.RotateBy = {}

---@param duration number
---@param angle number
---@return cc.RotateBy
function cc.RotateBy:create(duration, angle) end

---@param duration number
---@param angles {x: number, y: number, z: number}
---@return cc.RotateBy
function cc.RotateBy:create(duration, angles) end

---@param duration number
---@param angleX number
---@param angleY number
---@return cc.RotateBy
function cc.RotateBy:create(duration, angleX, angleY) end

---@class cc.FadeTo: cc.ActionInterval
cc.FadeTo = {}

---@param duration number
---@param opacity number
---@return cc.FadeTo
function cc.FadeTo:create(duration, opacity) end

---Fades its target in or out. Before you fade in a new node, call `setOpacity(0)` on it. The reverse action restores the former opacity of each node.
---@class cc.FadeIn: cc.FadeTo
cc.FadeIn = {}

---@param duration number
---@return cc.FadeIn
function cc.FadeIn:create(duration) end

---Makes this action end with the opacity that the target had before `action`, or a copy of it, has started.
---@param action cc.FadeTo|nil
function cc.FadeIn:setReverseAction(action) end

---Fades its target in or out. Before you fade in a new node, call `setOpacity(0)` on it. The reverse action restores the former opacity of each node.
---@class cc.FadeOut: cc.FadeTo
cc.FadeOut = {}

---@param duration number
---@return cc.FadeOut
function cc.FadeOut:create(duration) end

---Makes this action end with the opacity that the target had before `action`, or a copy of it, has started.
---@param action cc.FadeTo|nil
function cc.FadeOut:setReverseAction(action) end

---@class cc.TintTo: cc.ActionInterval
cc.TintTo = {}

---@param duration number
---@param red number
---@param green number
---@param blue number
---@return cc.TintTo
function cc.TintTo:create(duration, red, green, blue) end

---Adds to the colour of its target. Each channel stays between 0 and 255.
---@class cc.TintBy: cc.ActionInterval
cc.TintBy = {}

---@param duration number
---@param red number
---@param green number
---@param blue number
---@return cc.TintBy
function cc.TintBy:create(duration, red, green, blue) end

---Changes the percentage of a ProgressTimer.
---@class cc.ProgressTo: cc.ActionInterval
cc.ProgressTo = {}

---@param duration number
---@param percentage number
---@return cc.ProgressTo
function cc.ProgressTo:create(duration, percentage) end

---@class cc.ProgressFromTo: cc.ActionInterval
cc.ProgressFromTo = {}

---@param duration number
---@param from number
---@param to number
---@return cc.ProgressFromTo
function cc.ProgressFromTo:create(duration, from, to) end

---Slides the strip of a cc.ControlSwitch from one position to another. `key` isn't used. On other nodes, the action does nothing.
---@class cc.ActionTween: cc.ActionInterval
cc.ActionTween = {}

---@param duration number
---@param key string|number
---@param from number
---@param to number
---@return cc.ActionTween
function cc.ActionTween:create(duration, key, from, to) end

---Hides and shows its target several times. At the end, or when the action is stopped, the node is as visible as before.
---@class cc.Blink: cc.ActionInterval
cc.Blink = {}

---@param duration number
---@param times number
---@return cc.Blink
function cc.Blink:create(duration, times) end

---Plays an animation on a sprite.
---@class cc.Animate: cc.ActionInterval
cc.Animate = {}

---@param animation cc.Animation
---@return cc.Animate
function cc.Animate:create(animation) end

---@return cc.Animation
function cc.Animate:getAnimation() end

---@param animation cc.Animation|nil
function cc.Animate:setAnimation(animation) end

---Base class of actions that show the target as if a moving camera looked at its anchor point.
---@class cc.ActionCamera: cc.ActionInterval
cc.ActionCamera = {}

---@return {x: number, y: number, z: number}
function cc.ActionCamera:getEye() end

---@return {x: number, y: number, z: number}
function cc.ActionCamera:getCenter() end

---@param center {x: number, y: number, z: number}
function cc.ActionCamera:setCenter(center) end

---@return {x: number, y: number, z: number}
function cc.ActionCamera:getUp() end

---@param up {x: number, y: number, z: number}
function cc.ActionCamera:setUp(up) end

---the same movement backwards
---@return cc.ActionCamera|table
function cc.ActionCamera:reverse() end

---@param eye {x: number, y: number, z: number}
function cc.ActionCamera:setEye(eye) end

---@param x number
---@param y number
---@param z number
function cc.ActionCamera:setEye(x, y, z) end

---@return cc.ActionCamera
function cc.ActionCamera:new() end

---Moves the camera on a sphere around the centre. `angleZ` is the angle from the z axis, and `angleX` the angle around it, both in degrees.
---@class cc.OrbitCamera: cc.ActionCamera
cc.OrbitCamera = {}

---@param duration number
---@param radius number
---@param deltaRadius number
---@param angleZ number
---@param deltaAngleZ number
---@param angleX number
---@param deltaAngleX number
---@return cc.OrbitCamera
function cc.OrbitCamera:create(duration, radius, deltaRadius, angleZ, deltaAngleZ, angleX, deltaAngleX) end

---has no effect
---@param radius any
---@param zenith any
---@param azimuth any
function cc.OrbitCamera:sphericalRadius(radius, zenith, azimuth) end

---An action without a duration. It acts once each time it is started.
---@class cc.ActionInstant: cc.FiniteTimeAction
cc.ActionInstant = {}

---@class cc.Show: cc.ActionInstant
cc.Show = {}

---@return cc.Show
function cc.Show:create() end

---@class cc.Hide: cc.ActionInstant
cc.Hide = {}

---@return cc.Hide
function cc.Hide:create() end

---@class cc.ToggleVisibility: cc.ActionInstant
cc.ToggleVisibility = {}

---@return cc.ToggleVisibility
function cc.ToggleVisibility:create() end

---Removes the node from its parent, which ends the node's actions. In a sequence, only actions without a duration that follow directly still run.
---@class cc.RemoveSelf: cc.ActionInstant
cc.RemoveSelf = {}

---`cleanup` as in Node:removeFromParent
---@param cleanup? boolean
---@return cc.RemoveSelf
function cc.RemoveSelf:create(cleanup) end

---Mirrors a sprite, or shows it normally again.
---@class cc.FlipX: cc.ActionInstant
cc.FlipX = {}

---@param flipped boolean
---@return cc.FlipX
function cc.FlipX:create(flipped) end

---Mirrors a sprite, or shows it normally again.
---@class cc.FlipY: cc.ActionInstant
cc.FlipY = {}

---@param flipped boolean
---@return cc.FlipY
function cc.FlipY:create(flipped) end

---Moves the node to a position at once.
---@class cc.Place: cc.ActionInstant
cc.Place = {}

---@param position {x: number, y: number}
---@return cc.Place
function cc.Place:create(position) end

---Calls a function.
---@class cc.CallFunc: cc.ActionInstant
cc.CallFunc = {}

---calls the function immediately
function cc.CallFunc:execute() end

---@return cc.Ref|table
function cc.CallFunc:getTargetCallback() end

---An object that the function needs, and that the action keeps alive.
---@param target cc.Ref|nil
function cc.CallFunc:setTargetCallback(target) end

---The function gets the node that runs the action. If you pass a table after the function, the first call gets it too.
---@param function_ function
---@param table? table
---@return cc.CallFunc
function cc.CallFunc:create(function_, table) end

---A pose that scripts can hold.
---@class ccs.BaseData: cc.Ref
ccs.BaseData = {}

---@return {r: number, g: number, b: number, a: number}
function ccs.BaseData:getColor() end

---@param color {r: number, g: number, b: number, a: number}
function ccs.BaseData:setColor(color) end

---@return ccs.BaseData
function ccs.BaseData:new() end

---@return ccs.BaseData
function ccs.BaseData:create() end

---Describes a display of a bone.
---@class ccs.DisplayData: cc.Ref
ccs.DisplayData = {}

---@param other ccs.DisplayData
function ccs.DisplayData:copy(other) end

---Returns the name without its extension.
---@param displayName string|number
---@return string
function ccs.DisplayData:changeDisplayToTexture(displayName) end

---@return ccs.DisplayData
function ccs.DisplayData:new() end

---@return ccs.DisplayData
function ccs.DisplayData:create() end

---@class ccs.SpriteDisplayData: ccs.DisplayData
ccs.SpriteDisplayData = {}

---@param other ccs.DisplayData
function ccs.SpriteDisplayData:copy(other) end

---@return ccs.SpriteDisplayData
function ccs.SpriteDisplayData:new() end

---@return ccs.SpriteDisplayData
function ccs.SpriteDisplayData:create() end

---@class ccs.ArmatureDisplayData: ccs.DisplayData
ccs.ArmatureDisplayData = {}

---@return ccs.ArmatureDisplayData
function ccs.ArmatureDisplayData:create() end

---@class ccs.ParticleDisplayData: ccs.DisplayData
ccs.ParticleDisplayData = {}

---@return ccs.ParticleDisplayData
function ccs.ParticleDisplayData:create() end

---The rest pose and the displays of a bone.
---@class ccs.BoneData: ccs.BaseData
ccs.BoneData = {}

---@param displayData ccs.DisplayData
function ccs.BoneData:addDisplayData(displayData) end

---@param index number
---@return ccs.DisplayData|table
function ccs.BoneData:getDisplayData(index) end

---@return boolean
function ccs.BoneData:init() end

---@return ccs.BoneData
function ccs.BoneData:new() end

---@return ccs.BoneData
function ccs.BoneData:create() end

---@class ccs.ArmatureData: cc.Ref
ccs.ArmatureData = {}

---replaces a bone of the same name
---@param boneData ccs.BoneData
function ccs.ArmatureData:addBoneData(boneData) end

---@param boneName string|number
---@return ccs.BoneData
function ccs.ArmatureData:getBoneData(boneName) end

---@return boolean
function ccs.ArmatureData:init() end

---@return ccs.ArmatureData
function ccs.ArmatureData:new() end

---@return ccs.ArmatureData
function ccs.ArmatureData:create() end

---A keyframe of one bone.
---@class ccs.FrameData: ccs.BaseData
ccs.FrameData = {}

---copies everything except frameIndex and the four names
---@param other ccs.BaseData
function ccs.FrameData:copy(other) end

---@return ccs.FrameData
function ccs.FrameData:new() end

---@return ccs.FrameData
function ccs.FrameData:create() end

---A track: the keyframes of one bone in one movement.
---@class ccs.MovementBoneData: cc.Ref
ccs.MovementBoneData = {}

---@param frameData ccs.FrameData
function ccs.MovementBoneData:addFrameData(frameData) end

---@param index number
---@return ccs.FrameData
function ccs.MovementBoneData:getFrameData(index) end

---@return boolean
function ccs.MovementBoneData:init() end

---@return ccs.MovementBoneData
function ccs.MovementBoneData:new() end

---@return ccs.MovementBoneData
function ccs.MovementBoneData:create() end

---A movement of an armature, such as "walk".
---@class ccs.MovementData: cc.Ref
ccs.MovementData = {}

---@param track ccs.MovementBoneData
function ccs.MovementData:addMovementBoneData(track) end

---@param boneName string|number
---@return ccs.MovementBoneData
function ccs.MovementData:getMovementBoneData(boneName) end

---@return ccs.MovementData
function ccs.MovementData:new() end

---@return ccs.MovementData
function ccs.MovementData:create() end

---All movements of the armature that has this name.
---@class ccs.AnimationData: cc.Ref
ccs.AnimationData = {}

---@param movement ccs.MovementData
function ccs.AnimationData:addMovement(movement) end

---@param movementName string|number
---@return ccs.MovementData
function ccs.AnimationData:getMovement(movementName) end

---@return number
function ccs.AnimationData:getMovementCount() end

---@return ccs.AnimationData
function ccs.AnimationData:new() end

---@return ccs.AnimationData
function ccs.AnimationData:create() end

---An outline in a texture, relative to its pivot.
---@class ccs.ContourData: cc.Ref
ccs.ContourData = {}

---@param vertex {x: number, y: number}
function ccs.ContourData:addVertex(vertex) end

---@return boolean
function ccs.ContourData:init() end

---@return ccs.ContourData
function ccs.ContourData:new() end

---@return ccs.ContourData
function ccs.ContourData:create() end

---The size, pivot and contours of a texture.
---@class ccs.TextureData: cc.Ref
ccs.TextureData = {}

---@param contourData ccs.ContourData
function ccs.TextureData:addContourData(contourData) end

---@param index number
---@return ccs.ContourData
function ccs.TextureData:getContourData(index) end

---@return boolean
function ccs.TextureData:init() end

---@return ccs.TextureData
function ccs.TextureData:new() end

---@return ccs.TextureData
function ccs.TextureData:create() end

---Holds the data of all added armature files, by name. Existing armatures keep their data when a file is removed.
---@class ccs.ArmatureDataManager: cc.Ref
ccs.ArmatureDataManager = {}

---@return ccs.ArmatureDataManager
function ccs.ArmatureDataManager:getInstance() end

function ccs.ArmatureDataManager:destroyInstance() end

---removes all records
---@return boolean
function ccs.ArmatureDataManager:init() end

---Removes the records that this file has added, except those that another file has added, too.
---@param configFilePath string|number
function ccs.ArmatureDataManager:removeArmatureFileInfo(configFilePath) end

---Whether the last file was added without a separate sprite sheet.
---@return boolean
function ccs.ArmatureDataManager:isAutoLoadSpriteFile() end

---@param id string|number
---@return ccs.ArmatureData
function ccs.ArmatureDataManager:getArmatureData(id) end

---@param id string|number
---@return ccs.AnimationData
function ccs.ArmatureDataManager:getAnimationData(id) end

---@param id string|number
---@return ccs.TextureData
function ccs.ArmatureDataManager:getTextureData(id) end

---@param id string|number
function ccs.ArmatureDataManager:removeArmatureData(id) end

---@param id string|number
function ccs.ArmatureDataManager:removeAnimationData(id) end

---@param id string|number
function ccs.ArmatureDataManager:removeTextureData(id) end

---@return table
function ccs.ArmatureDataManager:getArmatureDatas() end

---@return table
function ccs.ArmatureDataManager:getAnimationDatas() end

---@return table
function ccs.ArmatureDataManager:getTextureDatas() end

---also loads the sprite sheets that the file names
---@param configFilePath string|number
function ccs.ArmatureDataManager:addArmatureFileInfo(configFilePath) end

---@param imagePath string|number
---@param plistPath string|number
---@param configFilePath string|number
function ccs.ArmatureDataManager:addArmatureFileInfo(imagePath, plistPath, configFilePath) end

---@param configFilePath string|number
---@param progress function
function ccs.ArmatureDataManager:addArmatureFileInfoAsync(configFilePath, progress) end

---@param imagePath string|number
---@param plistPath string|number
---@param configFilePath string|number
---@param progress function
function ccs.ArmatureDataManager:addArmatureFileInfoAsync(imagePath, plistPath, configFilePath, progress) end

---@param plistPath string|number
---@param imagePath string|number
---@param configFilePath? string|number
function ccs.ArmatureDataManager:addSpriteFrameFromFile(plistPath, imagePath, configFilePath) end

---@param id string|number
---@param data ccs.ArmatureData
---@param configFilePath? string|number
function ccs.ArmatureDataManager:addArmatureData(id, data, configFilePath) end

---@param id string|number
---@param data ccs.AnimationData
---@param configFilePath? string|number
function ccs.ArmatureDataManager:addAnimationData(id, data, configFilePath) end

---@param id string|number
---@param data ccs.TextureData
---@param configFilePath? string|number
function ccs.ArmatureDataManager:addTextureData(id, data, configFilePath) end

---A character with skeletal animation. It is built from the data that the ArmatureDataManager has under its name. The origin of that data is at the node's position. The content size and the anchor point describe the bounding box of the first pose. The armature's own blend function has no effect; those of its bones do.
---@class ccs.Armature: cc.Node
ccs.Armature = {}

---@param name? string|number
---@param parentBone? ccs.Bone|nil
---@return ccs.Armature
function ccs.Armature:create(name, parentBone) end

---@param name? string|number
---@param parentBone? ccs.Bone|nil
---@return boolean
function ccs.Armature:init(name, parentBone) end

---@return string
function ccs.Armature:getName() end

---@param name string|number
function ccs.Armature:setName(name) end

---@return number
function ccs.Armature:getVersion() end

---only stored; has no effect
---@param version number
function ccs.Armature:setVersion(version) end

---@return ccs.ArmatureData
function ccs.Armature:getArmatureData() end

---@param data ccs.ArmatureData|nil
function ccs.Armature:setArmatureData(data) end

---@return ccs.ArmatureAnimation
function ccs.Armature:getAnimation() end

---@param animation ccs.ArmatureAnimation|nil
function ccs.Armature:setAnimation(animation) end

---@param bone ccs.Bone
---@param parentName string|number
function ccs.Armature:addBone(bone, parentName) end

---With `recursion`, also removes the bones below this one. Otherwise they become children of its parent bone.
---@param bone ccs.Bone
---@param recursion boolean
function ccs.Armature:removeBone(bone, recursion) end

---@param bone ccs.Bone
---@param parentName string|number
function ccs.Armature:changeBoneParent(bone, parentName) end

---@param name string|number
---@return ccs.Bone
function ccs.Armature:getBone(name) end

---@return table
function ccs.Armature:getBoneDic() end

---The frontmost bone whose skin contains this point, in world coordinates. Nil when there is none.
---@param x number
---@param y number
---@return ccs.Bone
function ccs.Armature:getBoneAtPoint(x, y) end

---@return ccs.Bone
function ccs.Armature:getParentBone() end

---the bone of another armature that shows this armature, or nil
---@param parentBone ccs.Bone|nil
function ccs.Armature:setParentBone(parentBone) end

---@return ccs.BatchNode
function ccs.Armature:getBatchNode() end

---@param batchNode ccs.BatchNode|nil
function ccs.Armature:setBatchNode(batchNode) end

function ccs.Armature:updateOffsetPoint() end

---True if the armature has moved since its last update.
---@return boolean
function ccs.Armature:getArmatureTransformDirty() end

---draws the outlines of the colliders immediately, in the parent's coordinates
function ccs.Armature:drawContour() end

---@return ccs.Armature
function ccs.Armature:new() end

---Draws consecutive armatures among its children as one group, at the global Z order of this node.
---@class ccs.BatchNode: cc.Node
ccs.BatchNode = {}

---@return ccs.BatchNode
function ccs.BatchNode:create() end

---@return boolean
function ccs.BatchNode:init() end

---Plays the movements of an armature and reports their events. Listeners are called at the end of an update: first for frame events, then for movement events. They may call any function.
---@class ccs.ArmatureAnimation
ccs.ArmatureAnimation = {}

---@param armature ccs.Armature
---@return ccs.ArmatureAnimation
function ccs.ArmatureAnimation:create(armature) end

---@param armature ccs.Armature
---@return boolean
function ccs.ArmatureAnimation:init(armature) end

---@return ccs.AnimationData
function ccs.ArmatureAnimation:getAnimationData() end

---@param data ccs.AnimationData|nil
function ccs.ArmatureAnimation:setAnimationData(data) end

---@return number
function ccs.ArmatureAnimation:getMovementCount() end

---@return string
function ccs.ArmatureAnimation:getCurrentMovementID() end

---@return number
function ccs.ArmatureAnimation:getCurrentFrameIndex() end

---skips the events of the frames in between
---@param frameIndex number
function ccs.ArmatureAnimation:gotoAndPlay(frameIndex) end

---@param frameIndex number
function ccs.ArmatureAnimation:gotoAndPause(frameIndex) end

function ccs.ArmatureAnimation:pause() end

function ccs.ArmatureAnimation:resume() end

function ccs.ArmatureAnimation:stop() end

---@return number
function ccs.ArmatureAnimation:getSpeedScale() end

---@param speedScale number
function ccs.ArmatureAnimation:setSpeedScale(speedScale) end

---@param dt number
function ccs.ArmatureAnimation:update(dt) end

---`durationTo` is the duration of the blend from the current pose, in frames of 1/60 second. `loop` is 1 to repeat the movement, or 0 to play it once. -1 stands for the movement's own value. An unknown movement is logged, and nothing changes.
---@param name string|number
---@param durationTo? number
---@param loop? number
function ccs.ArmatureAnimation:play(name, durationTo, loop) end

---@param index number
---@param durationTo? number
---@param loop? number
function ccs.ArmatureAnimation:playWithIndex(index, durationTo, loop) end

---Plays each movement once. With `loop`, repeats the whole list.
---@param names (string|number)[]
---@param durationTo? number
---@param loop? boolean
function ccs.ArmatureAnimation:playWithNames(names, durationTo, loop) end

---@param indexes number[]
---@param durationTo? number
---@param loop? boolean
function ccs.ArmatureAnimation:playWithIndexes(indexes, durationTo, loop) end

---@param listener function|nil # 0 start, 1 complete, 2 loop complete
function ccs.ArmatureAnimation:setMovementEventCallFunc(listener) end

---@param listener function|nil
function ccs.ArmatureAnimation:setFrameEventCallFunc(listener) end

---@return ccs.ArmatureAnimation
function ccs.ArmatureAnimation:new() end

---Animates one bone with its track of a movement. Interpolates the pose between keyframes. At each keyframe, it changes the display of the bone and sends the keyframe's event.
---@class ccs.Tween
ccs.Tween = {}

---@param bone ccs.Bone
---@return ccs.Tween
function ccs.Tween:create(bone) end

---@param bone ccs.Bone
---@return boolean
function ccs.Tween:init(bone) end

---`tweenEasing` applies to keyframes without an easing of their own. Does nothing if the track has no keyframes.
---@param track ccs.MovementBoneData
---@param durationTo number
---@param durationTween number
---@param loop number
---@param tweenEasing number # -1 custom easing, 0 linear
function ccs.Tween:play(track, durationTo, durationTween, loop, tweenEasing) end

---@param frameIndex number
function ccs.Tween:gotoAndPlay(frameIndex) end

---@param frameIndex number
function ccs.Tween:gotoAndPause(frameIndex) end

---@return ccs.ArmatureAnimation
function ccs.Tween:getAnimation() end

---this object gets the frame events
---@param animation ccs.ArmatureAnimation|nil
function ccs.Tween:setAnimation(animation) end

---@return ccs.Tween
function ccs.Tween:new() end

---A bone of an armature. It shows one display at a time. Every bone is a child node of the armature, sorted by drawing order; parent and child bones form a tree of their own. The bone's position, scale and skew are combined with those of the keyframes. Its skew and `setRotation3D` are in radians, unlike in other nodes. `setRotation` and `setVisible` have no effect.
---@class ccs.Bone: cc.Node
ccs.Bone = {}

---@param name? string|number
---@return ccs.Bone
function ccs.Bone:create(name) end

---@param name? string|number
---@return boolean
function ccs.Bone:init(name) end

---@return string
function ccs.Bone:getName() end

---@param name string|number
function ccs.Bone:setName(name) end

---@return ccs.BoneData
function ccs.Bone:getBoneData() end

---also takes the name and the displays from the data
---@param boneData ccs.BoneData|nil
function ccs.Bone:setBoneData(boneData) end

---@return ccs.Armature
function ccs.Bone:getArmature() end

---@param armature ccs.Armature|nil
function ccs.Bone:setArmature(armature) end

---ignores a bone that is this one or above it
---@param child ccs.Bone
function ccs.Bone:addChildBone(child) end

---Removes a child bone and hides its display. With `recursion`, does the same to all bones below it.
---@param child ccs.Bone
---@param recursion boolean
function ccs.Bone:removeChildBone(child, recursion) end

---@param recursion boolean
function ccs.Bone:removeFromParent(recursion) end

---@return ccs.Bone
function ccs.Bone:getParentBone() end

---@param parent ccs.Bone|nil
function ccs.Bone:setParentBone(parent) end

---Put a sprite or label into a `cc.Node`, and add that node. Otherwise the sprite leaves the bone when the bone turns. Move and scale the sprite, not the node.
---@param display cc.Node|nil
---@param index number
function ccs.Bone:addDisplay(display, index) end

---@param displayData ccs.DisplayData|nil
---@param index number
function ccs.Bone:addDisplay(displayData, index) end

---@return ccs.DisplayManager
function ccs.Bone:getDisplayManager() end

---@param index number
function ccs.Bone:removeDisplay(index) end

---@param index number
---@param force boolean
function ccs.Bone:changeDisplayWithIndex(index, force) end

---@param name string|number
---@param force boolean
function ccs.Bone:changeDisplayWithName(name, force) end

---@return cc.Node|table
function ccs.Bone:getDisplayRenderNode() end

---@return number # 0 sprite, 1 armature, 2 particle, 3 none
function ccs.Bone:getDisplayRenderNodeType() end

---@return any
function ccs.Bone:getColliderDetector() end

---@return ccs.Armature
function ccs.Bone:getChildArmature() end

---@param armature ccs.Armature|nil
function ccs.Bone:setChildArmature(armature) end

---@return boolean
function ccs.Bone:isIgnoreMovementBoneData() end

---Whether the skin uses the blend function of this bone, instead of the one of its texture.
---@return boolean
function ccs.Bone:isBlendDirty() end

---Whether the skin uses the blend function of this bone, instead of the one of its texture.
---@param dirty boolean
function ccs.Bone:setBlendDirty(dirty) end

function ccs.Bone:updateColor() end

function ccs.Bone:updateZOrder() end

---@return boolean
function ccs.Bone:getIgnoreMovementBoneData() end

---Whether this bone keeps its display during a movement that has no track for it. Otherwise the display is hidden.
---@param ignore boolean
function ccs.Bone:setIgnoreMovementBoneData(ignore) end

---@return ccs.Tween
function ccs.Bone:getTween() end

---the pose from the keyframes, without the rest pose
---@return ccs.FrameData
function ccs.Bone:getTweenData() end

---the complete pose, relative to the outermost armature
---@return ccs.BaseData|table
function ccs.Bone:getWorldInfo() end

---@return number[]
function ccs.Bone:getNodeToArmatureTransform() end

---@return boolean
function ccs.Bone:isTransformDirty() end

---@param dirty boolean
function ccs.Bone:setTransformDirty(dirty) end

---@return ccs.Bone
function ccs.Bone:new() end

---The displays of a bone: skins, armatures, particle systems or any other nodes. It shows one of them, and moves it with the bone. A display is not a child node, and it never enters the scene.
---@class ccs.DisplayManager: cc.Ref
ccs.DisplayManager = {}

---@param bone ccs.Bone
---@return ccs.DisplayManager
function ccs.DisplayManager:create(bone) end

---@param bone ccs.Bone
---@return boolean
function ccs.DisplayManager:init(bone) end

---@param index number
function ccs.DisplayManager:removeDisplay(index) end

---@return any[]
function ccs.DisplayManager:getDecorativeDisplayList() end

---shows nothing when the index is outside of the list
---@param index number
---@param force boolean
function ccs.DisplayManager:changeDisplayWithIndex(index, force) end

---@param name string|number
---@param force boolean
function ccs.DisplayManager:changeDisplayWithName(name, force) end

---@return number
function ccs.DisplayManager:getCurrentDisplayIndex() end

---@return boolean
function ccs.DisplayManager:isForceChangeDisplay() end

---@param force boolean
function ccs.DisplayManager:setForceChangeDisplay(force) end

---@return cc.Node|table
function ccs.DisplayManager:getDisplayRenderNode() end

---@return number # 0 sprite, 1 armature, 2 particle, 3 none
function ccs.DisplayManager:getDisplayRenderNodeType() end

---@return boolean
function ccs.DisplayManager:isVisible() end

---does nothing without a display; also applies to later displays
---@param visible boolean
function ccs.DisplayManager:setVisible(visible) end

---@return {width: number, height: number}
function ccs.DisplayManager:getContentSize() end

---@return {x: number, y: number, width: number, height: number}
function ccs.DisplayManager:getBoundingBox() end

---@return {x: number, y: number}
function ccs.DisplayManager:getAnchorPoint() end

---@return {x: number, y: number}
function ccs.DisplayManager:getAnchorPointInPoints() end

---a skin gets the pose of the skin that it replaces
---@param display cc.Node|nil
---@param index number
function ccs.DisplayManager:addDisplay(display, index) end

---@param displayData ccs.DisplayData|nil
---@param index number
function ccs.DisplayManager:addDisplay(displayData, index) end

---Whether the skin contains this point, in world coordinates. If the skin has a child with the tag 0, the area of that child is tested instead.
---@param point {x: number, y: number}
---@return boolean
function ccs.DisplayManager:containPoint(point) end

---@param x number
---@param y number
---@return boolean
function ccs.DisplayManager:containPoint(x, y) end

---@return ccs.DisplayManager
function ccs.DisplayManager:new() end

---The sprite that a bone shows. On a bone, its transform is relative to the armature, and depends only on the bone and the skin data.
---@class ccs.Skin: cc.Sprite
ccs.Skin = {}

---@param fileName? string|number
---@return ccs.Skin
function ccs.Skin:create(fileName) end

---@param fileName string|number
---@return boolean
function ccs.Skin:initWithFile(fileName) end

---@param frameName string|number
---@return ccs.Skin
function ccs.Skin:createWithSpriteFrameName(frameName) end

---@param frameName string|number
---@return boolean
function ccs.Skin:initWithSpriteFrameName(frameName) end

---the name of its file or sprite frame
---@return string
function ccs.Skin:getDisplayName() end

---@return ccs.Bone
function ccs.Skin:getBone() end

---@param bone ccs.Bone|nil
function ccs.Skin:setBone(bone) end

---called after the bone has moved
function ccs.Skin:updateArmatureTransform() end

---with the anchor point as the origin
---@return number[]
function ccs.Skin:getNodeToWorldTransformAR() end

---@return ccs.Skin
function ccs.Skin:new() end

---Plays one piece of background music and any number of short effects, each by the name of its file. Without speakers, everything works in the same way, but silently.
---@class cc.SimpleAudioEngine
cc.SimpleAudioEngine = {}

---the first call starts to open the sound device, on another thread
---@return cc.SimpleAudioEngine
function cc.SimpleAudioEngine:getInstance() end

---@param file string|number
function cc.SimpleAudioEngine:preloadEffect(file) end

---@param file string|number
function cc.SimpleAudioEngine:unloadEffect(file) end

---@param soundId number
function cc.SimpleAudioEngine:pauseEffect(soundId) end

---@param soundId number
function cc.SimpleAudioEngine:resumeEffect(soundId) end

---@param soundId number
function cc.SimpleAudioEngine:stopEffect(soundId) end

function cc.SimpleAudioEngine:pauseAllEffects() end

function cc.SimpleAudioEngine:resumeAllEffects() end

function cc.SimpleAudioEngine:stopAllEffects() end

---@return number
function cc.SimpleAudioEngine:getEffectsVolume() end

---from 0 to 1
---@param volume number
function cc.SimpleAudioEngine:setEffectsVolume(volume) end

---Returns an id for pauseEffect, resumeEffect and stopEffect. If the effect can't be played, they ignore the id. `pan` is from -1 (left) to 1 (right), `pitch` and `gain` are factors.
---@param file string|number
---@param loop? boolean
---@param pitch? number
---@param pan? number
---@param gain? number
---@return number
function cc.SimpleAudioEngine:playEffect(file, loop, pitch, pan, gain) end

---@param file string|number
---@param loop? boolean
function cc.SimpleAudioEngine:playMusic(file, loop) end

---`releaseData` has no effect
---@param releaseData? boolean
function cc.SimpleAudioEngine:stopMusic(releaseData) end

---@param file string|number
function cc.SimpleAudioEngine:preloadMusic(file) end

function cc.SimpleAudioEngine:pauseMusic() end

---after a pause; also plays music that was preloaded during the pause
function cc.SimpleAudioEngine:resumeMusic() end

---plays the music from its start
function cc.SimpleAudioEngine:rewindMusic() end

---@return boolean
function cc.SimpleAudioEngine:isMusicPlaying() end

---false while the player listens to the music of another program
---@return boolean
function cc.SimpleAudioEngine:willPlayMusic() end

---@return number
function cc.SimpleAudioEngine:getMusicVolume() end

---from 0 to 1
---@param volume number
function cc.SimpleAudioEngine:setMusicVolume(volume) end

---stops and unloads all sounds; the engine can still be used afterwards
function cc.SimpleAudioEngine:destroyInstance() end

---Plays the timelines of one scene file, one at a time, as actions of its nodes. The root of the scene owns it as its user object. If nodes are destroyed earlier, a timeline continues without them.
---@class cc.CCBAnimationManager: cc.Ref
cc.CCBAnimationManager = {}

---@return cc.CCBAnimationManager
function cc.CCBAnimationManager:new() end

---@return boolean
function cc.CCBAnimationManager:init() end

---@param name string|number
function cc.CCBAnimationManager:runAnimationsForSequenceNamed(name) end

---@param name string|number
---@param tweenDuration number
function cc.CCBAnimationManager:runAnimationsForSequenceNamedTweenDuration(name, tweenDuration) end

---@param name string|number
---@param speed number
function cc.CCBAnimationManager:runAnimationsForSequenceNamedWithSpeed(name, speed) end

---@param name string|number
---@param tweenDuration number
---@param speed number
function cc.CCBAnimationManager:runAnimationsForSequenceNamedTweenDurationWithSpeed(name, tweenDuration, speed) end

---@param id number
---@param tweenDuration number
function cc.CCBAnimationManager:runAnimationsForSequenceIdTweenDuration(id, tweenDuration) end

---@param id number
---@param tweenDuration number
---@param speed number
function cc.CCBAnimationManager:runAnimationsForSequenceIdTweenDurationWithSpeed(id, tweenDuration, speed) end

---nil when none runs
---@return string
function cc.CCBAnimationManager:getRunningSequenceName() end

---@return string
function cc.CCBAnimationManager:getLastCompletedSequenceName() end

---@return any[]
function cc.CCBAnimationManager:getSequences() end

---@param sequences any[]
function cc.CCBAnimationManager:setSequences(sequences) end

---or -1
---@param name string|number
---@return number
function cc.CCBAnimationManager:getSequenceId(name) end

---or 0
---@param name string|number
---@return number
function cc.CCBAnimationManager:getSequenceDuration(name) end

---@return number
function cc.CCBAnimationManager:getAutoPlaySequenceId() end

---@param id number
function cc.CCBAnimationManager:setAutoPlaySequenceId(id) end

---@return cc.Node|table
function cc.CCBAnimationManager:getRootNode() end

---@param root cc.Node|nil
function cc.CCBAnimationManager:setRootNode(root) end

---@return {width: number, height: number}
function cc.CCBAnimationManager:getRootContainerSize() end

---@param size {width: number, height: number}
function cc.CCBAnimationManager:setRootContainerSize(size) end

---@param value any
---@param node cc.Node|nil
---@param name string|number
function cc.CCBAnimationManager:setBaseValue(value, node, name) end

---@param object cc.Ref|nil
---@param node cc.Node|nil
---@param name string|number
function cc.CCBAnimationManager:setObject(object, node, name) end

---@param from cc.Node
---@param to cc.Node
function cc.CCBAnimationManager:moveAnimationsFromNode(from, to) end

---a key for each keyframe
---@return table
function cc.CCBAnimationManager:getKeyframeCallbacks() end

---@return string
function cc.CCBAnimationManager:getDocumentControllerName() end

---@param name string|number
function cc.CCBAnimationManager:setDocumentControllerName(name) end

---@param name string|number
function cc.CCBAnimationManager:addDocumentOutletName(name) end

---@param node cc.Node
function cc.CCBAnimationManager:addDocumentOutletNode(node) end

---@return table
function cc.CCBAnimationManager:getDocumentOutletNames() end

---@return (cc.Node|table)[]
function cc.CCBAnimationManager:getDocumentOutletNodes() end

---@param name string|number
function cc.CCBAnimationManager:addDocumentCallbackName(name) end

---@param node cc.Node
function cc.CCBAnimationManager:addDocumentCallbackNode(node) end

---@param events number
function cc.CCBAnimationManager:addDocumentCallbackControlEvents(events) end

---@return table
function cc.CCBAnimationManager:getDocumentCallbackNames() end

---@return (cc.Node|table)[]
function cc.CCBAnimationManager:getDocumentCallbackNodes() end

---@return table
function cc.CCBAnimationManager:getDocumentCallbackControlEvents() end

---for nil, the size of the root's container
---@param parent cc.Node|nil
---@return {width: number, height: number}
function cc.CCBAnimationManager:getContainerSize(parent) end

---@param channel any|nil
---@return cc.Sequence
function cc.CCBAnimationManager:actionForCallbackChannel(channel) end

---@param channel any|nil
---@return cc.Sequence
function cc.CCBAnimationManager:actionForSoundChannel(channel) end

---applies when the next sequence starts
---@param callFunc cc.CallFunc|nil
---@param key string|number
function cc.CCBAnimationManager:setCallFuncForLuaCallbackNamed(callFunc, key) end

---has no effect
function cc.CCBAnimationManager:debug() end

---Creates a tree of nodes from a compiled scene file of the builder editor (".ccbi") and the files that it embeds. The user object of each file's root is the CCBAnimationManager for that file's timelines. See docs/builder.md.
---@class cc.CCBReader: cc.Ref
cc.CCBReader = {}

---@param parent? cc.CCBReader|nil
---@return cc.CCBReader
function cc.CCBReader:new(parent) end

---@param library nil
---@param assigner nil
---@param resolver? nil
---@param listener? nil
---@return cc.CCBReader
function cc.CCBReader:new(library, assigner, resolver, listener) end

---uses the size of the window
---@param file string|number
---@param owner? cc.Ref
---@return cc.Node|table
function cc.CCBReader:load(file, owner) end

---@param file string|number
---@param owner cc.Ref
---@param parentSize {width: number, height: number}
---@return cc.Node|table
function cc.CCBReader:load(file, owner, parentSize) end

---@param scale number
function cc.CCBReader:setResolutionScale(scale) end

---@return string
function cc.CCBReader:getCCBRootPath() end

---a prefix for the file names in a scene
---@param path string|number
function cc.CCBReader:setCCBRootPath(path) end

---@return (cc.Node|table)[]
function cc.CCBReader:getNodesWithAnimationManagers() end

---@return cc.CCBAnimationManager[]
function cc.CCBReader:getAnimationManagersForNodes() end

---@param name string|number
function cc.CCBReader:addOwnerOutletName(name) end

---@param node cc.Node
function cc.CCBReader:addOwnerOutletNode(node) end

---@return table
function cc.CCBReader:getOwnerOutletNames() end

---@return (cc.Node|table)[]
function cc.CCBReader:getOwnerOutletNodes() end

---@param events number
function cc.CCBReader:addOwnerCallbackControlEvents(events) end

---@return table
function cc.CCBReader:getOwnerCallbackNames() end

---@return (cc.Node|table)[]
function cc.CCBReader:getOwnerCallbackNodes() end

---@return table
function cc.CCBReader:getOwnerCallbackControlEvents() end

---@param events number
function cc.CCBReader:addDocumentCallbackControlEvents(events) end

---@return cc.CCBAnimationManager
function cc.CCBReader:getActionManager() end

---@param manager cc.CCBAnimationManager|nil
function cc.CCBReader:setActionManager(manager) end

---has no effect
---@return string
function cc.CCBReader:readUTF8() end

---has no effect
---@param sequence any
---@return boolean
function cc.CCBReader:readCallbackKeyframesForSeq(sequence) end

---has no effect
---@param sequence any
---@return boolean
function cc.CCBReader:readSoundKeyframesForSeq(sequence) end

---Creates readers for scripts. It can also be the owner of a scene, because a script itself can't.
---@class cc.CCBProxy: cc.Layer
cc.CCBProxy = {}

---@return cc.CCBProxy
function cc.CCBProxy:create() end

---@return cc.CCBReader
function cc.CCBProxy:createCCBReader() end

---@param file string|number
---@param reader cc.CCBReader
---@param asOwner? boolean
---@return cc.Node|table
function cc.CCBProxy:readCCBFromFile(file, reader, asOwner) end

---@param node cc.Node
---@return string
function cc.CCBProxy:getNodeTypeName(node) end

---@param node cc.Node|nil
---@param handler function
---@param controlEvents? number
function cc.CCBProxy:setCallback(node, handler, controlEvents) end

---Base of the older controls, such as buttons and sliders. It follows the touches that began on it, and calls the functions that were added for its events. Functions such as setThumbSprite don't show the new sprite. Instead, change the picture of the current one: `slider:getThumbSprite():setTexture 'star.png'`.
---@class cc.Control: cc.Layer
cc.Control = {}

---@return cc.Control
function cc.Control:create() end

---@param enabled boolean
function cc.Control:setEnabled(enabled) end

---@return boolean
function cc.Control:isEnabled() end

---@param selected boolean
function cc.Control:setSelected(selected) end

---@return boolean
function cc.Control:isSelected() end

---@param highlighted boolean
function cc.Control:setHighlighted(highlighted) end

---@return boolean
function cc.Control:isHighlighted() end

---@return number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.Control:getState() end

---called to update the parts of the control after a change
function cc.Control:needsLayout() end

---@param events number
function cc.Control:sendActionsForControlEvents(events) end

---@param touch cc.Touch
---@param event cc.Event
---@return boolean
function cc.Control:onTouchBegan(touch, event) end

---@param touch cc.Touch
---@param event cc.Event
function cc.Control:onTouchMoved(touch, event) end

---@param touch cc.Touch
---@param event cc.Event
function cc.Control:onTouchEnded(touch, event) end

---@param touch cc.Touch
---@param event cc.Event
function cc.Control:onTouchCancelled(touch, event) end

---@param touch cc.Touch
---@return boolean
function cc.Control:isTouchInside(touch) end

---@param touch cc.Touch
---@return {x: number, y: number}
function cc.Control:getTouchLocation(touch) end

---@return boolean
function cc.Control:hasVisibleParents() end

---@param handler function
---@param events number # 1 touch down, 2 drag inside, 4 drag outside, 8 drag enter, 16 drag exit, 32 touch up inside, 64 touch up outside, 128 touch cancel, 256 value changed
function cc.Control:registerControlEventHandler(handler, events) end

---Removes the handler of the lowest of these events. If the same function was registered for others of them in the same call, removes it there, too.
---@param events number # 1 touch down, 2 drag inside, 4 drag outside, 8 drag enter, 16 drag exit, 32 touch up inside, 64 touch up outside, 128 touch cancel, 256 value changed
function cc.Control:unregisterControlEventHandler(events) end

---A button with a title on a background. Each state may have its own title, colour, label and background. If one of them is missing, that of the normal state is used.
---@class cc.ControlButton: cc.Control
cc.ControlButton = {}

---@param background? cc.Scale9Sprite
---@return cc.ControlButton
function cc.ControlButton:create(background) end

---nil if titleLabel is no label
---@param titleLabel cc.Node
---@param background cc.Scale9Sprite
---@return cc.ControlButton
function cc.ControlButton:create(titleLabel, background) end

---@param title string|number
---@param fontName string|number
---@param fontSize number
---@return cc.ControlButton
function cc.ControlButton:create(title, fontName, fontSize) end

---@param title string|number
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setTitleForState(title, state) end

---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
---@return string
function cc.ControlButton:getTitleForState(state) end

---@return string
function cc.ControlButton:getCurrentTitle() end

---@param color {r: number, g: number, b: number}
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setTitleColorForState(color, state) end

---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
---@return {r: number, g: number, b: number}
function cc.ControlButton:getTitleColorForState(state) end

---@return {r: number, g: number, b: number}
function cc.ControlButton:getCurrentTitleColor() end

---nil changes nothing
---@param label cc.Node|nil
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setTitleLabelForState(label, state) end

---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
---@return cc.Node|table
function cc.ControlButton:getTitleLabelForState(state) end

---Has no visible effect. Use setTitleLabelForState.
---@param label cc.Node|nil
function cc.ControlButton:setTitleLabel(label) end

---@return cc.Node|table
function cc.ControlButton:getTitleLabel() end

---@param fontName string|number
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setTitleTTFForState(fontName, state) end

---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
---@return string
function cc.ControlButton:getTitleTTFForState(state) end

---@param size number
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setTitleTTFSizeForState(size, state) end

---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
---@return number
function cc.ControlButton:getTitleTTFSizeForState(state) end

---@param fontFile string|number
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setTitleBMFontForState(fontFile, state) end

---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
---@return string
function cc.ControlButton:getTitleBMFontForState(state) end

---nil changes nothing
---@param sprite cc.Scale9Sprite|nil
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setBackgroundSpriteForState(sprite, state) end

---@param frame cc.SpriteFrame|nil
---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
function cc.ControlButton:setBackgroundSpriteFrameForState(frame, state) end

---@param state number # 1 normal, 2 highlighted, 4 disabled, 8 selected
---@return cc.Scale9Sprite
function cc.ControlButton:getBackgroundSpriteForState(state) end

---Has no visible effect. Use setBackgroundSpriteForState.
---@param sprite cc.Scale9Sprite|nil
function cc.ControlButton:setBackgroundSprite(sprite) end

---@return cc.Scale9Sprite
function cc.ControlButton:getBackgroundSprite() end

---a width or height of 0 means that of the title
---@param size {width: number, height: number}
function cc.ControlButton:setPreferredSize(size) end

---@return {width: number, height: number}
function cc.ControlButton:getPreferredSize() end

---@param anchorPoint {x: number, y: number}
function cc.ControlButton:setLabelAnchorPoint(anchorPoint) end

---@return {x: number, y: number}
function cc.ControlButton:getLabelAnchorPoint() end

---@param inset number
function cc.ControlButton:setInsetLeft(inset) end

---@return number
function cc.ControlButton:getInsetLeft() end

---@param inset number
function cc.ControlButton:setInsetRight(inset) end

---@return number
function cc.ControlButton:getInsetRight() end

---@param inset number
function cc.ControlButton:setInsetTop(inset) end

---@return number
function cc.ControlButton:getInsetTop() end

---@param inset number
function cc.ControlButton:setInsetBottom(inset) end

---@return number
function cc.ControlButton:getInsetBottom() end

---@param horizontal number
---@param vertical number
function cc.ControlButton:setMargins(horizontal, vertical) end

---@return number
function cc.ControlButton:getHorizontalOrigin() end

---@return number
function cc.ControlButton:getVerticalMargin() end

---@param zoom boolean
function cc.ControlButton:setZoomOnTouchDown(zoom) end

---@return boolean
function cc.ControlButton:getZoomOnTouchDown() end

---@param ratio number
function cc.ControlButton:setScaleRatio(ratio) end

---@return number
function cc.ControlButton:getScaleRatio() end

---@param seconds number
function cc.ControlButton:setScaleTime(seconds) end

---@return number
function cc.ControlButton:getScaleTime() end

---@param adjust boolean
function cc.ControlButton:setAdjustBackgroundImage(adjust) end

---@return boolean
function cc.ControlButton:doesAdjustBackgroundImage() end

---Draws the highlighted background over the normal one, adding their colours.
---@param additive boolean
function cc.ControlButton:setAdditiveMode(additive) end

---@return boolean
function cc.ControlButton:isPushed() end

---A ring to pick a hue. 0 degrees are on its left side.
---@class cc.ControlHuePicker: cc.Control
cc.ControlHuePicker = {}

---nil if its sprite frames are missing
---@param target cc.Node
---@param position {x: number, y: number}
---@return cc.ControlHuePicker
function cc.ControlHuePicker:create(target, position) end

---@param target cc.Node
---@param position {x: number, y: number}
---@return boolean
function cc.ControlHuePicker:initWithTargetAndPos(target, position) end

---@param degrees number
function cc.ControlHuePicker:setHue(degrees) end

---@return number
function cc.ControlHuePicker:getHue() end

---from 0 to 1, despite its name
---@param percentage number
function cc.ControlHuePicker:setHuePercentage(percentage) end

---@return number
function cc.ControlHuePicker:getHuePercentage() end

---@param sprite cc.Sprite|nil
function cc.ControlHuePicker:setBackground(sprite) end

---@return cc.Sprite|table
function cc.ControlHuePicker:getBackground() end

---@param sprite cc.Sprite|nil
function cc.ControlHuePicker:setSlider(sprite) end

---@return cc.Sprite|table
function cc.ControlHuePicker:getSlider() end

---position of the lower left corner of this control
---@return {x: number, y: number}
function cc.ControlHuePicker:getStartPos() end

---@return cc.ControlHuePicker
function cc.ControlHuePicker:new() end

---A disc to pick the saturation and brightness of a hue. Colours are most saturated on the left and brightest at the top.
---@class cc.ControlSaturationBrightnessPicker: cc.Control
cc.ControlSaturationBrightnessPicker = {}

---@param target cc.Node
---@param position {x: number, y: number}
---@return cc.ControlSaturationBrightnessPicker
function cc.ControlSaturationBrightnessPicker:create(target, position) end

---@param target cc.Node
---@param position {x: number, y: number}
---@return boolean
function cc.ControlSaturationBrightnessPicker:initWithTargetAndPos(target, position) end

---@return number
function cc.ControlSaturationBrightnessPicker:getSaturation() end

---@return number
function cc.ControlSaturationBrightnessPicker:getBrightness() end

---@return cc.Sprite|table
function cc.ControlSaturationBrightnessPicker:getBackground() end

---@return cc.Sprite|table
function cc.ControlSaturationBrightnessPicker:getOverlay() end

---@return cc.Sprite|table
function cc.ControlSaturationBrightnessPicker:getShadow() end

---@return cc.Sprite|table
function cc.ControlSaturationBrightnessPicker:getSlider() end

---position of the lower left corner of this control
---@return {x: number, y: number}
function cc.ControlSaturationBrightnessPicker:getStartPos() end

---@return cc.ControlSaturationBrightnessPicker
function cc.ControlSaturationBrightnessPicker:new() end

---A panel with a ring to pick a hue, around a disc to pick its saturation and brightness. getColor() returns the picked colour.
---@class cc.ControlColourPicker: cc.Control
cc.ControlColourPicker = {}

---nil without its images
---@return cc.ControlColourPicker
function cc.ControlColourPicker:create() end

---@return boolean
function cc.ControlColourPicker:init() end

---sends no event
---@param color {r: number, g: number, b: number}
function cc.ControlColourPicker:setColor(color) end

---@return cc.ControlHuePicker
function cc.ControlColourPicker:getHuePicker() end

---@param picker cc.ControlHuePicker|nil
function cc.ControlColourPicker:setHuePicker(picker) end

---@return cc.ControlSaturationBrightnessPicker
function cc.ControlColourPicker:getcolourPicker() end

---@param picker cc.ControlSaturationBrightnessPicker|nil
function cc.ControlColourPicker:setcolourPicker(picker) end

---@return cc.Sprite|table
function cc.ControlColourPicker:getBackground() end

---@param sprite cc.Sprite|nil
function cc.ControlColourPicker:setBackground(sprite) end

---@param sender cc.Ref
---@param event number
function cc.ControlColourPicker:hueSliderValueChanged(sender, event) end

---@param sender cc.Ref
---@param event number
function cc.ControlColourPicker:colourSliderValueChanged(sender, event) end

---@return cc.ControlColourPicker
function cc.ControlColourPicker:new() end

---A knob. One full turn of the touch covers all of its values.
---@class cc.ControlPotentiometer: cc.Control
cc.ControlPotentiometer = {}

---@param trackFile string|number
---@param progressFile string|number
---@param thumbFile string|number
---@return cc.ControlPotentiometer
function cc.ControlPotentiometer:create(trackFile, progressFile, thumbFile) end

---@param track cc.Sprite
---@param progressTimer cc.ProgressTimer
---@param thumb cc.Sprite
---@return boolean
function cc.ControlPotentiometer:initWithTrackSprite_ProgressTimer_ThumbSprite(track, progressTimer, thumb) end

---@param value number
function cc.ControlPotentiometer:setValue(value) end

---@return number
function cc.ControlPotentiometer:getValue() end

---a new minimum also sets the value to the maximum
---@param minimum number
function cc.ControlPotentiometer:setMinimumValue(minimum) end

---@return number
function cc.ControlPotentiometer:getMinimumValue() end

---a new maximum also sets the value to the minimum
---@param maximum number
function cc.ControlPotentiometer:setMaximumValue(maximum) end

---@return number
function cc.ControlPotentiometer:getMaximumValue() end

---@param sprite cc.Sprite|nil
function cc.ControlPotentiometer:setThumbSprite(sprite) end

---@return cc.Sprite|table
function cc.ControlPotentiometer:getThumbSprite() end

---@param timer cc.ProgressTimer|nil
function cc.ControlPotentiometer:setProgressTimer(timer) end

---@return cc.ProgressTimer
function cc.ControlPotentiometer:getProgressTimer() end

---@param location {x: number, y: number}
function cc.ControlPotentiometer:setPreviousLocation(location) end

---@return {x: number, y: number}
function cc.ControlPotentiometer:getPreviousLocation() end

---@param location {x: number, y: number}
function cc.ControlPotentiometer:potentiometerBegan(location) end

---@param location {x: number, y: number}
function cc.ControlPotentiometer:potentiometerMoved(location) end

---@param location {x: number, y: number}
function cc.ControlPotentiometer:potentiometerEnded(location) end

---@param a {x: number, y: number}
---@param b {x: number, y: number}
---@return number
function cc.ControlPotentiometer:distanceBetweenPointAndPoint(a, b) end

---@param beginA {x: number, y: number}
---@param endA {x: number, y: number}
---@param beginB {x: number, y: number}
---@param endB {x: number, y: number}
---@return number
function cc.ControlPotentiometer:angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(beginA, endA, beginB, endB) end

---@return cc.ControlPotentiometer
function cc.ControlPotentiometer:new() end

---A slider with a thumb on a horizontal track. The track is filled up to the thumb.
---@class cc.ControlSlider: cc.Control
cc.ControlSlider = {}

---@param backgroundFile string|number
---@param progressFile string|number
---@param thumbFile string|number
---@param selectedThumbFile? string|number
---@return cc.ControlSlider
function cc.ControlSlider:create(backgroundFile, progressFile, thumbFile, selectedThumbFile) end

---@param background cc.Sprite
---@param progress cc.Sprite
---@param thumb cc.Sprite
---@param selectedThumb? cc.Sprite
---@return cc.ControlSlider
function cc.ControlSlider:create(background, progress, thumb, selectedThumb) end

---@param background cc.Sprite
---@param progress cc.Sprite
---@param thumb cc.Sprite
---@param selectedThumb? cc.Sprite
---@return boolean
function cc.ControlSlider:initWithSprites(background, progress, thumb, selectedThumb) end

---@param value number
function cc.ControlSlider:setValue(value) end

---@return number
function cc.ControlSlider:getValue() end

---@param minimum number
function cc.ControlSlider:setMinimumValue(minimum) end

---@return number
function cc.ControlSlider:getMinimumValue() end

---@param maximum number
function cc.ControlSlider:setMaximumValue(maximum) end

---@return number
function cc.ControlSlider:getMaximumValue() end

---@param minimum number
function cc.ControlSlider:setMinimumAllowedValue(minimum) end

---@return number
function cc.ControlSlider:getMinimumAllowedValue() end

---@param maximum number
function cc.ControlSlider:setMaximumAllowedValue(maximum) end

---@return number
function cc.ControlSlider:getMaximumAllowedValue() end

---@param sprite cc.Sprite|nil
function cc.ControlSlider:setBackgroundSprite(sprite) end

---@return cc.Sprite|table
function cc.ControlSlider:getBackgroundSprite() end

---@param sprite cc.Sprite|nil
function cc.ControlSlider:setProgressSprite(sprite) end

---@return cc.Sprite|table
function cc.ControlSlider:getProgressSprite() end

---@param sprite cc.Sprite|nil
function cc.ControlSlider:setThumbSprite(sprite) end

---@return cc.Sprite|table
function cc.ControlSlider:getThumbSprite() end

---@param sprite cc.Sprite|nil
function cc.ControlSlider:setSelectedThumbSprite(sprite) end

---@return cc.Sprite|table
function cc.ControlSlider:getSelectedThumbSprite() end

---x is kept within the track
---@param touch cc.Touch
---@return {x: number, y: number}
function cc.ControlSlider:locationFromTouch(touch) end

---@return cc.ControlSlider
function cc.ControlSlider:new() end

---A minus and a plus button that change a value by one step. The step is repeated while a button is held down.
---@class cc.ControlStepper: cc.Control
cc.ControlStepper = {}

---@param minusSprite cc.Sprite
---@param plusSprite cc.Sprite
---@return cc.ControlStepper
function cc.ControlStepper:create(minusSprite, plusSprite) end

---@param minusSprite cc.Sprite
---@param plusSprite cc.Sprite
---@return boolean
function cc.ControlStepper:initWithMinusSpriteAndPlusSprite(minusSprite, plusSprite) end

---@param value number
function cc.ControlStepper:setValue(value) end

---@return number
function cc.ControlStepper:getValue() end

---@param minimum number
function cc.ControlStepper:setMinimumValue(minimum) end

---@param maximum number
function cc.ControlStepper:setMaximumValue(maximum) end

---@param step number
function cc.ControlStepper:setStepValue(step) end

---@param value number
---@param send boolean
function cc.ControlStepper:setValueWithSendingEvent(value, send) end

---beyond one limit, the value continues at the other
---@param wraps boolean
function cc.ControlStepper:setWraps(wraps) end

---whether each repeated step sends the event 256
---@return boolean
function cc.ControlStepper:isContinuous() end

---@param sprite cc.Sprite|nil
function cc.ControlStepper:setMinusSprite(sprite) end

---@return cc.Sprite|table
function cc.ControlStepper:getMinusSprite() end

---@param sprite cc.Sprite|nil
function cc.ControlStepper:setPlusSprite(sprite) end

---@return cc.Sprite|table
function cc.ControlStepper:getPlusSprite() end

---@param label cc.Label|nil
function cc.ControlStepper:setMinusLabel(label) end

---@return cc.Label
function cc.ControlStepper:getMinusLabel() end

---@param label cc.Label|nil
function cc.ControlStepper:setPlusLabel(label) end

---@return cc.Label
function cc.ControlStepper:getPlusLabel() end

---@param location {x: number, y: number}
function cc.ControlStepper:updateLayoutUsingTouchLocation(location) end

---repeats the step while a button is held, at first with longer intervals
function cc.ControlStepper:startAutorepeat() end

function cc.ControlStepper:stopAutorepeat() end

---@param delta number
function cc.ControlStepper:update(delta) end

---@return cc.ControlStepper
function cc.ControlStepper:new() end

---A switch that is on or off. A strip with an "on" side, a thumb and an "off" side slides behind a mask. A tap moves the strip to the other side, and a touch can drag it. Each side has to be as wide as the mask minus half of the thumb.
---@class cc.ControlSwitch: cc.Control
cc.ControlSwitch = {}

---@param maskSprite cc.Sprite|nil
---@param onSprite cc.Sprite|nil
---@param offSprite cc.Sprite|nil
---@param thumbSprite cc.Sprite|nil
---@return cc.ControlSwitch
function cc.ControlSwitch:create(maskSprite, onSprite, offSprite, thumbSprite) end

---@param maskSprite cc.Sprite|nil
---@param onSprite cc.Sprite|nil
---@param offSprite cc.Sprite|nil
---@param thumbSprite cc.Sprite|nil
---@param onLabel cc.Label|nil
---@param offLabel cc.Label|nil
---@return cc.ControlSwitch
function cc.ControlSwitch:create(maskSprite, onSprite, offSprite, thumbSprite, onLabel, offLabel) end

---@param maskSprite cc.Sprite|nil
---@param onSprite cc.Sprite|nil
---@param offSprite cc.Sprite|nil
---@param thumbSprite cc.Sprite|nil
---@return boolean
function cc.ControlSwitch:initWithMaskSprite(maskSprite, onSprite, offSprite, thumbSprite) end

---@param maskSprite cc.Sprite|nil
---@param onSprite cc.Sprite|nil
---@param offSprite cc.Sprite|nil
---@param thumbSprite cc.Sprite|nil
---@param onLabel cc.Label|nil
---@param offLabel cc.Label|nil
---@return boolean
function cc.ControlSwitch:initWithMaskSprite(maskSprite, onSprite, offSprite, thumbSprite, onLabel, offLabel) end

---sends the event 256, even if nothing changes
---@param on boolean
---@param animated? boolean
function cc.ControlSwitch:setOn(on, animated) end

---@return boolean
function cc.ControlSwitch:isOn() end

---whether the last press was a drag
---@return boolean
function cc.ControlSwitch:hasMoved() end

---@param touch cc.Touch
---@return {x: number, y: number}
function cc.ControlSwitch:locationFromTouch(touch) end

---@return cc.ControlSwitch
function cc.ControlSwitch:new() end

---A line of text that the player can edit after a tap on it. It is also a button, with a background for each state.
---@class cc.EditBox: cc.ControlButton
cc.EditBox = {}

---@param size {width: number, height: number}
---@param normalBackground cc.Scale9Sprite|nil
---@param pressedBackground? cc.Scale9Sprite|nil
---@param disabledBackground? cc.Scale9Sprite|nil
---@return cc.EditBox
function cc.EditBox:create(size, normalBackground, pressedBackground, disabledBackground) end

---@param size {width: number, height: number}
---@param background cc.Scale9Sprite
---@return boolean
function cc.EditBox:initWithSizeAndBackgroundSprite(size, background) end

---sends no event
---@param text string|number
function cc.EditBox:setText(text) end

---@return string
function cc.EditBox:getText() end

---shown while there is no text
---@param text string|number
function cc.EditBox:setPlaceHolder(text) end

---@return string
function cc.EditBox:getPlaceHolder() end

---@param name string|number
---@param size number
function cc.EditBox:setFont(name, size) end

---has no effect before the size is set; use setFont
---@param name string|number
function cc.EditBox:setFontName(name) end

---has no effect before the name is set; use setFont
---@param size number
function cc.EditBox:setFontSize(size) end

---@param color {r: number, g: number, b: number}
function cc.EditBox:setFontColor(color) end

---@param color {r: number, g: number, b: number}
function cc.EditBox:setPlaceholderFontColor(color) end

---In the modes for numbers, the player can't type letters. `setText` can still set any text.
---@param mode number # 0 any, 1 email address, 2 numeric, 3 phone number, 4 url, 5 decimal, 6 single line
function cc.EditBox:setInputMode(mode) end

---0 can't be undone
---@param flag number # 0 password, 1 sensitive, 2 capital words, 3 capital sentences, 4 capital letters
function cc.EditBox:setInputFlag(flag) end

---of typed text, in characters; 0 for no limit
---@param length number
function cc.EditBox:setMaxLength(length) end

---@return number
function cc.EditBox:getMaxLength() end

---@param handler function|nil
function cc.EditBox:registerScriptEditBoxHandler(handler) end

function cc.EditBox:unregisterScriptEditBoxHandler() end

---@return cc.EditBox
function cc.EditBox:new() end

---has no effect
---@param font string|number
---@param size number
function cc.EditBox:setPlaceholderFont(font, size) end

---has no effect
---@param placeholderFontName string|number
function cc.EditBox:setPlaceholderFontName(placeholderFontName) end

---has no effect
---@param placeholderFontSize number
function cc.EditBox:setPlaceholderFontSize(placeholderFontSize) end

---has no effect
---@param returnType number
function cc.EditBox:setReturnType(returnType) end

---has no effect
function cc.EditBox:detachWithIME() end

---A view that shows a part of a larger container. A touch scrolls the container, which goes on by inertia after a flick and bounces back at its edges. setContentSize and addChild apply to the container. The view doesn't swallow touches: the nodes behind it get them too.
---@class cc.ScrollView: cc.Layer
cc.ScrollView = {}

---@param viewSize? {width: number, height: number}
---@param container? cc.Node|nil
---@return cc.ScrollView
function cc.ScrollView:create(viewSize, container) end

---@param viewSize {width: number, height: number}
---@param container? cc.Node|nil
---@return boolean
function cc.ScrollView:initWithViewSize(viewSize, container) end

---@param offset {x: number, y: number}
---@param animated? boolean
function cc.ScrollView:setContentOffset(offset, animated) end

---Only the scale 1 is allowed. To zoom, call `setScale` of getContainer(): the scroll limits adapt to it.
---@param scale number
---@param animated? boolean
function cc.ScrollView:setZoomScale(scale, animated) end

---@return boolean
function cc.ScrollView:init() end

---@param size {width: number, height: number}
function cc.ScrollView:setViewSize(size) end

---@return {width: number, height: number}
function cc.ScrollView:getViewSize() end

---removes the previous one; nil is ignored
---@param container cc.Node|nil
function cc.ScrollView:setContainer(container) end

---@return cc.Node|table
function cc.ScrollView:getContainer() end

---@return {x: number, y: number}
function cc.ScrollView:getContentOffset() end

---@param offset {x: number, y: number}
---@param seconds number
function cc.ScrollView:setContentOffsetInDuration(offset, seconds) end

---@return {x: number, y: number}
function cc.ScrollView:minContainerOffset() end

---@return {x: number, y: number}
function cc.ScrollView:maxContainerOffset() end

---@return number
function cc.ScrollView:getZoomScale() end

---@param scale number
---@param seconds number
function cc.ScrollView:setZoomScaleInDuration(scale, seconds) end

---@param direction number # 0 horizontal, 1 vertical, 2 both
function cc.ScrollView:setDirection(direction) end

---@return number # 0 horizontal, 1 vertical, 2 both
function cc.ScrollView:getDirection() end

---@param bounceable boolean
function cc.ScrollView:setBounceable(bounceable) end

---@return boolean
function cc.ScrollView:isBounceable() end

---@param clipping boolean
function cc.ScrollView:setClippingToBounds(clipping) end

---@return boolean
function cc.ScrollView:isClippingToBounds() end

---@param enabled boolean
function cc.ScrollView:setTouchEnabled(enabled) end

---@return boolean
function cc.ScrollView:isTouchEnabled() end

---@return boolean
function cc.ScrollView:isDragging() end

---@return boolean
function cc.ScrollView:isTouchMoved() end

---for nodes in the container; ignores visible flags
---@param node cc.Node
---@return boolean
function cc.ScrollView:isNodeVisible(node) end

---does nothing, because the scroll limits always fit the sizes
function cc.ScrollView:updateInset() end

---@param value number
---@param key string|number
function cc.ScrollView:updateTweenAction(value, key) end

---@param touch cc.Touch
---@param event cc.Event
---@return boolean
function cc.ScrollView:onTouchBegan(touch, event) end

---@param touch cc.Touch
---@param event cc.Event
function cc.ScrollView:onTouchMoved(touch, event) end

---@param touch cc.Touch
---@param event cc.Event
function cc.ScrollView:onTouchEnded(touch, event) end

---@param touch cc.Touch
---@param event cc.Event
function cc.ScrollView:onTouchCancelled(touch, event) end

---@param sender cc.Ref|nil
function cc.ScrollView:pause(sender) end

---@param sender cc.Ref|nil
function cc.ScrollView:resume(sender) end

function cc.ScrollView:setDelegate() end

---@param function_ function
---@param handler number # 0 scroll, 1 zoom, 2 cell touched, 3 cell highlighted, 4 cell released, 5 cell recycled, 6 cell size, 7 cell at index, 8 number of cells
function cc.ScrollView:registerScriptHandler(function_, handler) end

---@param handler number # 0 scroll, 1 zoom, 2 cell touched, 3 cell highlighted, 4 cell released, 5 cell recycled, 6 cell size, 7 cell at index, 8 number of cells
function cc.ScrollView:unregisterScriptHandler(handler) end

---@return cc.ScrollView
function cc.ScrollView:new() end

---A node that shows one row of a TableView. When that row scrolls out of view, the cell is used for another row.
---@class cc.TableViewCell: cc.Node
cc.TableViewCell = {}

---@return cc.TableViewCell
function cc.TableViewCell:create() end

---@return number
function cc.TableViewCell:getIdx() end

---@param index number
function cc.TableViewCell:setIdx(index) end

function cc.TableViewCell:reset() end

---@return cc.TableViewCell
function cc.TableViewCell:new() end

---A list for any number of rows. Only the rows in view have cells, and the cell of a row that scrolls out of view is used for another row. By default, the first row is at the bottom; for a usual list, call `setVerticalFillOrder(0)`.
---@class cc.TableView: cc.ScrollView
cc.TableView = {}

---@param viewSize {width: number, height: number}
---@param container? cc.Node|nil
---@return cc.TableView
function cc.TableView:create(viewSize, container) end

---reads all rows again, and scrolls to the start
function cc.TableView:reloadData() end

---nil if the row isn't in view
---@param index number
---@return cc.TableViewCell
function cc.TableView:cellAtIndex(index) end

---a cell that is no longer used, or nil
---@return cc.TableViewCell
function cc.TableView:dequeueCell() end

---@param index number
function cc.TableView:updateCellAtIndex(index) end

---@param index number
function cc.TableView:insertCellAtIndex(index) end

---@param index number
function cc.TableView:removeCellAtIndex(index) end

---@param order number # 0 top down, 1 bottom up
function cc.TableView:setVerticalFillOrder(order) end

---@return number # 0 top down, 1 bottom up
function cc.TableView:getVerticalFillOrder() end

function cc.TableView:_updateContentSize() end

---@param view cc.ScrollView
function cc.TableView:scrollViewDidScroll(view) end

---has no effect
---@param view cc.ScrollView
function cc.TableView:scrollViewDidZoom(view) end

function cc.TableView:setDataSource() end

function cc.TableView:setDelegate() end

---@return cc.TableView
function cc.TableView:new() end

---Sends reports of errors to the crash server. See docs/services.md.
---@class _wreckwatch
_wreckwatch = {}

---part of all later reports, including crash reports
---@param serverName string|number
function _wreckwatch.set_server_info(serverName) end

---part of all later reports, including crash reports
---@param uid string|number
function _wreckwatch.set_user_uid(uid) end

---part of all later reports, including crash reports
---@param name string|number
function _wreckwatch.set_user_name(name) end

---sends an identity up to twice in a run
---@param identity string|number
---@param text string|number
---@return boolean
function _wreckwatch.post_script_error(identity, text) end

---sends a report at each call
---@param identity string|number
---@param text string|number
---@return boolean
function _wreckwatch.post_other_error(identity, text) end

---@class CCPoint
CCPoint = {}

---@param arg1 any
---@param arg2 number
---@param arg3 number
---@return {x: number, y: number}
function CCPoint.new(arg1, arg2, arg3) end

---@class CCRect
CCRect = {}

---@param arg1 any
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
---@return {x: number, y: number, width: number, height: number}
function CCRect.new(arg1, arg2, arg3, arg4, arg5) end

---@class CCSize
CCSize = {}

---@param arg1 any
---@param arg2 number
---@param arg3 number
---@return {width: number, height: number}
function CCSize.new(arg1, arg2, arg3) end

---An array that owns its objects. Calls with an invalid index do nothing. If `release` is false, the caller takes over the array's reference to the removed object.
---@class CCArray
CCArray = {}

---@return CCArray
function CCArray:create() end

---@param object cc.Ref
---@return CCArray
function CCArray:createWithObject(object) end

---with the same objects
---@param other CCArray
---@return CCArray
function CCArray:createWithArray(other) end

---@param capacity number
---@return CCArray
function CCArray:createWithCapacity(capacity) end

---Reads an array of strings from a property list.
---@param filename string|number
---@return CCArray
function CCArray:createWithContentsOfFile(filename) end

---@return number
function CCArray:count() end

---@return number
function CCArray:capacity() end

---true if the other array begins with all objects of this one
---@param other CCArray
---@return boolean
function CCArray:isEqualToArray(other) end

---@param object cc.Ref
---@return boolean
function CCArray:containsObject(object) end

---@param object cc.Ref
function CCArray:addObject(object) end

---@param other CCArray
function CCArray:addObjectsFromArray(other) end

---@param other CCArray
function CCArray:removeObjectsInArray(other) end

function CCArray:removeAllObjects() end

---@param object cc.Ref
function CCArray:fastRemoveObject(object) end

---@param a cc.Ref
---@param b cc.Ref
function CCArray:exchangeObject(a, b) end

function CCArray:reverseObjects() end

function CCArray:reduceMemoryFootprint() end

---@param object cc.Ref
---@param index number
function CCArray:insertObject(object, index) end

---moves the last object to this index
---@param index number
function CCArray:fastRemoveObjectAtIndex(index) end

---@param a number
---@param b number
function CCArray:exchangeObjectAtIndex(a, b) end

---@param object cc.Ref
---@return number
function CCArray:indexOfObject(object) end

---@param index number
---@return cc.Ref|table
function CCArray:objectAtIndex(index) end

---@return cc.Ref|table
function CCArray:lastObject() end

---@return cc.Ref|table
function CCArray:randomObject() end

---@param release? boolean
function CCArray:removeLastObject(release) end

---@param object cc.Ref
---@param release? boolean
function CCArray:removeObject(object, release) end

---@param index number
---@param release? boolean
function CCArray:removeObjectAtIndex(index, release) end

---@param index number
---@param object cc.Ref
---@param release? boolean
function CCArray:replaceObjectAtIndex(index, object, release) end

---@class CCString: cc.Ref
CCString = {}

---@return number
function CCString:intValue() end

---@return number
function CCString:uintValue() end

---@return number
function CCString:floatValue() end

---@return number
function CCString:doubleValue() end

---false for "", "0" and "false"
---@return boolean
function CCString:boolValue() end

---@return string
function CCString:getCString() end

---@return number
function CCString:length() end

---@param text string|number
---@return number
function CCString:compare(text) end

---@param filename string|number
---@return CCString
function CCString:createWithContentsOfFile(filename) end

---@param text string|number
---@return CCString
function CCString:create(text) end

---@param data string|number
---@param length number
---@return CCString
function CCString:createWithData(data, length) end

---@param other cc.Ref|nil
---@return boolean
function CCString:isEqual(other) end
PHYSICS_INFINITY = math.huge

function kmGLPushMatrix() end

function kmGLPopMatrix() end

---@param x number
---@param y number
---@param z number
function kmGLTranslatef(x, y, z) end

---@param m table
function kmGLLoadMatrix(m) end

---Scales the design area of the game to the screen, and turns the fingers on the screen into touch events.
---@class cc.GLViewProtocol
cc.GLViewProtocol = {}

---@return boolean
function cc.GLViewProtocol:isOpenGLReady() end

function cc.GLViewProtocol:swapBuffers() end

---has no effect, because the run loop delivers input between frames
function cc.GLViewProtocol:pollInputEvents() end

---@param open boolean
function cc.GLViewProtocol:setIMEKeyboardState(open) end

---in pixels
---@return {width: number, height: number}
function cc.GLViewProtocol:getFrameSize() end

---Also sets the design size, until setDesignResolutionSize is called.
---@param width number
---@param height number
function cc.GLViewProtocol:setFrameSize(width, height) end

---@return {width: number, height: number}
function cc.GLViewProtocol:getDesignResolutionSize() end

---@param width number
---@param height number
---@param policy number # 0 exact fit, 1 no border, 2 show all, 3 fixed height, 4 fixed width, 5 unknown
function cc.GLViewProtocol:setDesignResolutionSize(width, height, policy) end

---@return number # 0 exact fit, 1 no border, 2 show all, 3 fixed height, 4 fixed width, 5 unknown
function cc.GLViewProtocol:getResolutionPolicy() end

---@return {width: number, height: number}
function cc.GLViewProtocol:getVisibleSize() end

---@return {x: number, y: number}
function cc.GLViewProtocol:getVisibleOrigin() end

---@return {x: number, y: number, width: number, height: number}
function cc.GLViewProtocol:getVisibleRect() end

---@param x number
---@param y number
---@param w number
---@param h number
function cc.GLViewProtocol:setViewPortInPoints(x, y, w, h) end

---in pixels
---@return {x: number, y: number, width: number, height: number}
function cc.GLViewProtocol:getViewPortRect() end

---@param x number
---@param y number
---@param w number
---@param h number
function cc.GLViewProtocol:setScissorInPoints(x, y, w, h) end

---@return boolean
function cc.GLViewProtocol:isScissorEnabled() end

---@return {x: number, y: number, width: number, height: number}
function cc.GLViewProtocol:getScissorRect() end

---pixels per design unit
---@return number
function cc.GLViewProtocol:getScaleX() end

---@return number
function cc.GLViewProtocol:getScaleY() end

---@return string
function cc.GLViewProtocol:getViewName() end

---@param name string|number
function cc.GLViewProtocol:setViewName(name) end

---The view on the platform's surface.
---@class cc.GLView: cc.GLViewProtocol
cc.GLView = {}

---nil if there is no platform yet
---@param viewName string|number
---@return cc.GLView
function cc.GLView:create(viewName) end

---Uses the normal window, because there is no full screen.
---@param viewName string|number
---@return cc.GLView
function cc.GLView:createWithFullScreen(viewName) end

---The window keeps its size.
---@param viewName string|number
---@param rect {x: number, y: number, width: number, height: number}
---@param frameZoomFactor? number
---@return cc.GLView
function cc.GLView:createWithRect(viewName, rect, frameZoomFactor) end

---The game as the operating system sees it: the system launches it, sends it to the background and brings it back. There is only one instance.
---@class cc.Application
cc.Application = {}

---nil before it is created
---@return cc.Application
function cc.Application:getInstance() end

---@return number # 4 phone, 5 tablet
function cc.Application:getTargetPlatform() end

---English if the system's language isn't in the list
---@return number # 0 english, 1 chinese, 2 french, 3 italian, 4 german, 5 spanish, 6 dutch, 7 russian, 8 korean, 9 japanese, 10 hungarian, 11 portuguese, 12 arabic, 13 norwegian, 14 polish
function cc.Application:getCurrentLanguage() end

---@return string
function cc.Application:getCurrentLanguageCode() end

---@param seconds number
function cc.Application:setAnimationInterval(seconds) end

---Triggers after a delay and then at every interval, but at most once in each update.
---@class cc.Timer: cc.Ref
cc.Timer = {}

---@param seconds number
---@param repeat_ number
---@param delay number
function cc.Timer:setupTimerWithInterval(seconds, repeat_, delay) end

---@return number
function cc.Timer:getInterval() end

---@param seconds number
function cc.Timer:setInterval(seconds) end

---@param dt number
function cc.Timer:update(dt) end

function cc.Timer:trigger() end

function cc.Timer:cancel() end

---Calls functions in every frame, in the order of their priorities, or at intervals. Doesn't own its targets, but holds a reference during each call, so that a callback may remove its own target.
---@class cc.Scheduler: cc.Ref
cc.Scheduler = {}

---@return number
function cc.Scheduler:getTimeScale() end

---@param timeScale number
function cc.Scheduler:setTimeScale(timeScale) end

---@return number
function cc.Scheduler:getAccumulatedTime() end

function cc.Scheduler:resetAccumulatedTime() end

---Calls a function at intervals in seconds, 0 for every frame. It goes on in later scenes, until you pass the returned ID to unscheduleScriptEntry. The function gets the seconds since its last call, which are up to a frame more than the interval. So for a clock, add them up.
---@param function_ function
---@param interval number
---@param paused boolean
---@return number
function cc.Scheduler:scheduleScriptFunc(function_, interval, paused) end

---@param entryId number
function cc.Scheduler:unscheduleScriptEntry(entryId) end

---@return cc.Scheduler
function cc.Scheduler:new() end

---Runs the game frame by frame: it advances the time, visits the running scene, and draws it. It also owns the services that all parts of a game share, such as the scheduler.
---@class cc.Director
cc.Director = {}

---@return cc.Director
function cc.Director:getInstance() end

---a second call has no effect
---@return boolean
function cc.Director:init() end

function cc.Director:setDefaultValues() end

---frees caches that can be filled again
function cc.Director:purgeCachedData() end

---@return cc.Scheduler
function cc.Director:getScheduler() end

---@param scheduler cc.Scheduler|nil
function cc.Director:setScheduler(scheduler) end

---@return cc.ActionManager
function cc.Director:getActionManager() end

---@param actionManager cc.ActionManager|nil
function cc.Director:setActionManager(actionManager) end

---@return cc.TextureCache
function cc.Director:getTextureCache() end

---@return cc.Console
function cc.Director:getConsole() end

---@return cc.GLView
function cc.Director:getOpenGLView() end

---@param view cc.GLView|nil
function cc.Director:setOpenGLView(view) end

function cc.Director:endToLua() end

---@return cc.Scene|table
function cc.Director:getRunningScene() end

---starts the game with its first scene
---@param scene cc.Scene
function cc.Director:runWithScene(scene) end

---@param scene cc.Scene
function cc.Director:pushScene(scene) end

---@param scene cc.Scene
function cc.Director:replaceScene(scene) end

---removing the last scene ends the game
function cc.Director:popScene() end

function cc.Director:popToRootScene() end

---@param level number
function cc.Director:popToSceneStackLevel(level) end

---@return boolean
function cc.Director:isSendCleanupToScene() end

---A node that is drawn above all scenes. Its actions and timers run until you set another node or nil. Its listeners get touches after those of the scene, and only once you have called `resume` on their nodes.
---@return cc.Node|table
function cc.Director:getNotificationNode() end

---A node that is drawn above all scenes. Its actions and timers run until you set another node or nil. Its listeners get touches after those of the scene, and only once you have called `resume` on their nodes.
---@param node cc.Node|nil
function cc.Director:setNotificationNode(node) end

---runs one frame; never ends the game, so that scripts can call it
function cc.Director:mainLoop() end

---during an update, this only draws, for example to show the progress of loading
function cc.Director:drawScene() end

function cc.Director:startAnimation() end

---stops all frames
function cc.Director:stopAnimation() end

---Shows 4 frames per second, without timers and actions: a pause menu can't fade in. Call resume before you show another scene.
function cc.Director:pause() end

function cc.Director:resume() end

---@return boolean
function cc.Director:isPaused() end

---@return number
function cc.Director:getAnimationInterval() end

---@param seconds number
function cc.Director:setAnimationInterval(seconds) end

---Whether each frame advances the time by exactly the animation interval.
---@param fix boolean
function cc.Director:setFixAnimationInterval(fix) end

---@return number
function cc.Director:getDeltaTime() end

---@return boolean
function cc.Director:isNextDeltaTimeZero() end

---@param zero boolean
function cc.Director:setNextDeltaTimeZero(zero) end

---@return number
function cc.Director:getTotalFrames() end

---measured only while the statistics are displayed
---@return number
function cc.Director:getSecondsPerFrame() end

---@return number
function cc.Director:getFrameRate() end

---@return boolean
function cc.Director:isDisplayStats() end

---@param display boolean
function cc.Director:setDisplayStats(display) end

---in milliseconds since 1970
---@return number
function cc.Director:getCurrentTime() end

---@return {width: number, height: number}
function cc.Director:getWinSize() end

---@return {width: number, height: number}
function cc.Director:getWinSizeInPixels() end

---@return {width: number, height: number}
function cc.Director:getVisibleSize() end

---@return {x: number, y: number}
function cc.Director:getVisibleOrigin() end

---pixels per point, in images and texts
---@return number
function cc.Director:getContentScaleFactor() end

---pixels per point, in images and texts
---@param factor number
function cc.Director:setContentScaleFactor(factor) end

---@param uiPoint {x: number, y: number}
---@return {x: number, y: number}
function cc.Director:convertToGL(uiPoint) end

---@param glPoint {x: number, y: number}
---@return {x: number, y: number}
function cc.Director:convertToUI(glPoint) end

---@param type number # 0 matrix stack modelview, 1 matrix stack projection, 2 matrix stack texture
function cc.Director:pushMatrix(type) end

---@param type number # 0 matrix stack modelview, 1 matrix stack projection, 2 matrix stack texture
function cc.Director:popMatrix(type) end

---@param type number # 0 matrix stack modelview, 1 matrix stack projection, 2 matrix stack texture
function cc.Director:loadIdentityMatrix(type) end

---@param type number # 0 matrix stack modelview, 1 matrix stack projection, 2 matrix stack texture
---@param mat number[]
function cc.Director:loadMatrix(type, mat) end

---@param type number # 0 matrix stack modelview, 1 matrix stack projection, 2 matrix stack texture
---@param mat number[]
function cc.Director:multiplyMatrix(type, mat) end

---@param type number # 0 matrix stack modelview, 1 matrix stack projection, 2 matrix stack texture
---@return number[]
function cc.Director:getMatrix(type) end

function cc.Director:resetMatrixStack() end

---@param projection number # 0 2d, 1 3d, 2 custom
function cc.Director:setProjection(projection) end

---@return number
function cc.Director:getZEye() end

function cc.Director:setViewport() end

function cc.Director:setGLDefaultValues() end

---@param on boolean
function cc.Director:setAlphaBlending(on) end

---@param on boolean
function cc.Director:setDepthTest(on) end

---@return number
function cc.Director:getSimulatePlatform() end

---3 means that images have the extension ".pkm"
---@param platform number
function cc.Director:setSimulatePlatform(platform) end

function cc.Director:createPkmaShader() end

---the shader stays usable
function cc.Director:destroyPkmaShader() end

---@return cc.GLProgram|table
function cc.Director:getPkmaShader() end

---@param color {x: number, y: number, z: number}
---@param radius number
---@param threshold number
function cc.Director:createOutlineShader(color, radius, threshold) end

---@param index number
---@return cc.GLProgramState
function cc.Director:getOutlineShader(index) end

---the shaders stay usable
function cc.Director:destroyOutlineShaders() end

---@param outlineSize number
---@param outlineColor {r: number, g: number, b: number}
---@param textureSize {width: number, height: number}
---@param foregroundColor {r: number, g: number, b: number}
---@return cc.GLProgramState
function cc.Director:getStrokeProgramState(outlineSize, outlineColor, textureSize, foregroundColor) end

---@return boolean
function cc.Director:getDebugTavix() end

---Only stored; has no effect.
---@param debug boolean
function cc.Director:setDebugTavix(debug) end

---Shows its children only where another node, the stencil, would be drawn. The stencil isn't a child, but it enters, exits and moves with this node.
---@class cc.ClippingNode: cc.Node
cc.ClippingNode = {}

---@return cc.Node|table
function cc.ClippingNode:getStencil() end

---without a stencil, the children are hidden
---@param stencil cc.Node|nil
function cc.ClippingNode:setStencil(stencil) end

---@return number
function cc.ClippingNode:getAlphaThreshold() end

---If below 1, the stencil consists only of pixels whose alpha in its textures is above this value.
---@param alphaThreshold number
function cc.ClippingNode:setAlphaThreshold(alphaThreshold) end

---@return boolean
function cc.ClippingNode:isInverted() end

---shows the children outside of the stencil instead
---@param inverted boolean
function cc.ClippingNode:setInverted(inverted) end

---@param stencil? cc.Node|nil
---@return cc.ClippingNode
function cc.ClippingNode:create(stencil) end

---A texture to draw into, and a sprite that shows it. Nodes that are visited between `begin` and `end`, which Lua calls `endToLua`, are drawn into the texture when the frame is drawn. The texture shows the lower left part of the window.
---@class cc.RenderTexture: cc.Node
cc.RenderTexture = {}

function cc.RenderTexture:begin() end

---@param r number
---@param g number
---@param b number
---@param a number
function cc.RenderTexture:clear(r, g, b, a) end

---@param depth number
function cc.RenderTexture:clearDepth(depth) end

---@param stencil number
function cc.RenderTexture:clearStencil(stencil) end

---If true, the texture shows the whole window, scaled down.
---@param keepMatrix boolean
function cc.RenderTexture:setKeepMatrix(keepMatrix) end

---For drawings that are larger than the texture. `fullRect` is the whole drawing in points, `fullViewport` the same in pixels, and the texture shows the part that starts at `begin`.
---@param begin {x: number, y: number}
---@param fullRect {x: number, y: number, width: number, height: number}
---@param fullViewport {x: number, y: number, width: number, height: number}
function cc.RenderTexture:setVirtualViewport(begin, fullRect, fullViewport) end

---@return boolean
function cc.RenderTexture:isAutoDraw() end

---If true, the children, except the sprite, are drawn into the texture in each frame, at their positions in the window. The sprite shows them one frame later.
---@param autoDraw boolean
function cc.RenderTexture:setAutoDraw(autoDraw) end

---@return number
function cc.RenderTexture:getClearFlags() end

---Which buffers are cleared before the children are drawn: the sum of 16384 for the colour, 256 for the depth and 1024 for the stencil. `beginWithClear` changes this setting, and the new colour, depth and stencil.
---@param flags number
function cc.RenderTexture:setClearFlags(flags) end

---@return {r: number, g: number, b: number, a: number}
function cc.RenderTexture:getClearColor() end

---@param color {r: number, g: number, b: number, a: number}
function cc.RenderTexture:setClearColor(color) end

---@return number
function cc.RenderTexture:getClearDepth() end

---@param depth number
function cc.RenderTexture:setClearDepth(depth) end

---@return number
function cc.RenderTexture:getClearStencil() end

---@param stencil number
function cc.RenderTexture:setClearStencil(stencil) end

---@return cc.Sprite|table
function cc.RenderTexture:getSprite() end

---@param sprite cc.Sprite|nil
function cc.RenderTexture:setSprite(sprite) end

function cc.RenderTexture:endToLua() end

---@param r number
---@param g number
---@param b number
---@param a number
---@param depth? number
---@param stencil? number
function cc.RenderTexture:beginWithClear(r, g, b, a, depth, stencil) end

---A copy of the texture's current content. Nil without a texture. If flipped, the top row comes first.
---@param flipImage? boolean
---@return cc.Image
function cc.RenderTexture:newImage(flipImage) end

---Saves the texture to the writable folder when the frame is drawn, without transparency: as PNG if the name contains ".png", otherwise as JPEG.
---@param fileName string|number
---@return boolean
function cc.RenderTexture:saveToFile(fileName) end

---@param name string|number
---@param format number
---@return boolean
function cc.RenderTexture:saveToFile(name, format) end

---@param width number
---@param height number
---@param format number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
---@param depthStencilFormat? number
---@return boolean
function cc.RenderTexture:initWithWidthAndHeight(width, height, format, depthStencilFormat) end

---The size is in points. Nil if the GPU can't draw into a texture of this size and format. With a `depthStencilFormat` other than 0, the texture keeps depth and stencil from one drawing to the next.
---@param width number
---@param height number
---@param format? number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
---@param depthStencilFormat? number
---@return cc.RenderTexture
function cc.RenderTexture:create(width, height, format, depthStencilFormat) end

---@return cc.RenderTexture
function cc.RenderTexture:new() end

---Draws a fading ribbon behind a moving point. `setPosition` moves this point; the node itself stays in place.
---@class cc.MotionStreak: cc.Node
cc.MotionStreak = {}

function cc.MotionStreak:reset() end

---@return cc.Texture2D
function cc.MotionStreak:getTexture() end

---@param texture cc.Texture2D|nil
function cc.MotionStreak:setTexture(texture) end

---also colours the visible ribbon
---@param color {r: number, g: number, b: number}
function cc.MotionStreak:tintWithColor(color) end

---@return boolean
function cc.MotionStreak:isStartingPositionInitialized() end

---@param initialized boolean
function cc.MotionStreak:setStartingPositionInitialized(initialized) end

---@return boolean
function cc.MotionStreak:isFastMode() end

---Computes only the newest segment in each frame; on by default.
---@param fastMode boolean
function cc.MotionStreak:setFastMode(fastMode) end

---@param fade number
---@param minSeg number
---@param stroke number
---@param color {r: number, g: number, b: number}
---@param texture cc.Texture2D
---@return cc.MotionStreak
function cc.MotionStreak:create(fade, minSeg, stroke, color, texture) end

---`fade` is the time in seconds until a point of the ribbon has disappeared, `stroke` the width of the ribbon, and `minSeg` the shortest distance between its points: -1 for a fifth of the width.
---@param fade number
---@param minSeg number
---@param stroke number
---@param color {r: number, g: number, b: number}
---@param path string|number
---@return cc.MotionStreak
function cc.MotionStreak:create(fade, minSeg, stroke, color, path) end

---@param source number
---@param destination number
function cc.MotionStreak:setBlendFunc(source, destination) end

---Shows a percentage of a sprite, as a slice of a pie or as a bar.
---@class cc.ProgressTimer: cc.Node
cc.ProgressTimer = {}

---nil without a sprite
---@param sprite cc.Sprite
---@return cc.ProgressTimer
function cc.ProgressTimer:create(sprite) end

---@return cc.Sprite|table
function cc.ProgressTimer:getSprite() end

---@param sprite cc.Sprite|nil
function cc.ProgressTimer:setSprite(sprite) end

---@return number # 0 radial, 1 bar
function cc.ProgressTimer:getType() end

---@param type number # 0 radial, 1 bar
function cc.ProgressTimer:setType(type) end

---@return number
function cc.ProgressTimer:getPercentage() end

---@param percentage number
function cc.ProgressTimer:setPercentage(percentage) end

---@return {x: number, y: number}
function cc.ProgressTimer:getMidpoint() end

---Centre of the pie, or the point from which the bar grows. (0, 0) is the lower left corner, (1, 1) the upper right one.
---@param midpoint {x: number, y: number}
function cc.ProgressTimer:setMidpoint(midpoint) end

---@return {x: number, y: number}
function cc.ProgressTimer:getBarChangeRate() end

---How much of the width and of the height depends on the percentage: 1 for all of it, 0 for a side that is always full.
---@param rate {x: number, y: number}
function cc.ProgressTimer:setBarChangeRate(rate) end

---@return boolean
function cc.ProgressTimer:isReverseDirection() end

---If true, a pie grows counter-clockwise, and a bar shows the part that it would hide otherwise.
---@param reverse boolean
function cc.ProgressTimer:setReverseDirection(reverse) end

---Draws dots, lines and filled shapes, which stay until `clear` is called. The node's own colour and opacity don't affect them.
---@class cc.DrawNode: cc.Node
cc.DrawNode = {}

---@return cc.DrawNode
function cc.DrawNode:create() end

---@param position {x: number, y: number}
---@param radius number
---@param color {r: number, g: number, b: number, a: number}
function cc.DrawNode:drawDot(position, radius, color) end

---with round ends
---@param from {x: number, y: number}
---@param to {x: number, y: number}
---@param radius number
---@param color {r: number, g: number, b: number, a: number}
function cc.DrawNode:drawSegment(from, to, radius, color) end

---@param p1 {x: number, y: number}
---@param p2 {x: number, y: number}
---@param p3 {x: number, y: number}
---@param color {r: number, g: number, b: number, a: number}
function cc.DrawNode:drawTriangle(p1, p2, p3, color) end

---Fills the area between the curve and the straight line from its start to its end.
---@param origin {x: number, y: number}
---@param control {x: number, y: number}
---@param destination {x: number, y: number}
---@param segments number
---@param color {r: number, g: number, b: number, a: number}
function cc.DrawNode:drawQuadraticBezier(origin, control, destination, segments, color) end

---Fills the area between the curve and the straight line from its start to its end.
---@param origin {x: number, y: number}
---@param control1 {x: number, y: number}
---@param control2 {x: number, y: number}
---@param destination {x: number, y: number}
---@param segments number
---@param color {r: number, g: number, b: number, a: number}
function cc.DrawNode:drawCubicBezier(origin, control1, control2, destination, segments, color) end

function cc.DrawNode:clear() end

---draws immediately
---@param transform number[]
---@param transformUpdated boolean
function cc.DrawNode:onDraw(transform, transformUpdated) end

---Draws a convex polygon. The border extends by `borderWidth` to both sides of each edge.
---@param points {x: number, y: number}[]
---@param count number
---@param fill {r: number, g: number, b: number, a: number}
---@param borderWidth number
---@param borderColor {r: number, g: number, b: number, a: number}
function cc.DrawNode:drawPolygon(points, count, fill, borderWidth, borderColor) end

---@param source number
---@param destination number
function cc.DrawNode:setBlendFunc(source, destination) end

---A node that is drawn by a Lua function.
---@class cc.GLNode: cc.Node
cc.GLNode = {}

---@return cc.GLNode
function cc.GLNode:create() end

---@param shaderProgram cc.GLProgram|nil
function cc.GLNode:setShaderProgram(shaderProgram) end

---@param handler function
function cc.GLNode:registerScriptDrawHandler(handler) end

function cc.GLNode:unregisterScriptDrawHandler() end

---@class cc.DrawPrimitives
cc.DrawPrimitives = {}

---@param point {x: number, y: number}
function cc.DrawPrimitives.drawPoint(point) end

---@param points {x: number, y: number}[]
---@param count number
function cc.DrawPrimitives.drawPoints(points, count) end

---@param from {x: number, y: number}
---@param to {x: number, y: number}
function cc.DrawPrimitives.drawLine(from, to) end

---@param origin {x: number, y: number}
---@param destination {x: number, y: number}
function cc.DrawPrimitives.drawRect(origin, destination) end

---@param origin {x: number, y: number}
---@param destination {x: number, y: number}
---@param color {r: number, g: number, b: number, a: number}
function cc.DrawPrimitives.drawSolidRect(origin, destination, color) end

---@param points {x: number, y: number}[]
---@param count number
---@param closed boolean
function cc.DrawPrimitives.drawPoly(points, count, closed) end

---@param points {x: number, y: number}[]
---@param count number
---@param color {r: number, g: number, b: number, a: number}
function cc.DrawPrimitives.drawSolidPoly(points, count, color) end

---@param center {x: number, y: number}
---@param radius number
---@param angle number
---@param segments number
---@param drawLineToCenter boolean
---@param scaleX? number
---@param scaleY? number
function cc.DrawPrimitives.drawCircle(center, radius, angle, segments, drawLineToCenter, scaleX, scaleY) end

---@param center {x: number, y: number}
---@param radius number
---@param angle number
---@param segments number
---@param scaleX? number
---@param scaleY? number
function cc.DrawPrimitives.drawSolidCircle(center, radius, angle, segments, scaleX, scaleY) end

---@param origin {x: number, y: number}
---@param control {x: number, y: number}
---@param destination {x: number, y: number}
---@param segments number
function cc.DrawPrimitives.drawQuadBezier(origin, control, destination, segments) end

---@param origin {x: number, y: number}
---@param control1 {x: number, y: number}
---@param control2 {x: number, y: number}
---@param destination {x: number, y: number}
---@param segments number
function cc.DrawPrimitives.drawCubicBezier(origin, control1, control2, destination, segments) end

---@param points {x: number, y: number}[]
---@param segments number
function cc.DrawPrimitives.drawCatmullRom(points, segments) end

---@param points {x: number, y: number}[]
---@param tension number
---@param segments number
function cc.DrawPrimitives.drawCardinalSpline(points, tension, segments) end

---@param r number
---@param g number
---@param b number
---@param a number
function cc.DrawPrimitives.drawColor4B(r, g, b, a) end

---@param r number
---@param g number
---@param b number
---@param a number
function cc.DrawPrimitives.drawColor4F(r, g, b, a) end

---@param size number
function cc.DrawPrimitives.setPointSize(size) end

---Base class of easings, which run another action with a changed progress.
---@class cc.ActionEase: cc.ActionInterval
cc.ActionEase = {}

---@return cc.ActionInterval|table
function cc.ActionEase:getInnerAction() end

---The higher the rate, the steeper the curve. A rate of 1 is linear.
---@class cc.EaseRateAction: cc.ActionEase
cc.EaseRateAction = {}

---@return number
function cc.EaseRateAction:getRate() end

---@param rate number
function cc.EaseRateAction:setRate(rate) end

---@class cc.EaseIn: cc.EaseRateAction
cc.EaseIn = {}

---`parameter` is the strength: 1 changes nothing, 2 is usual. For an elastic easing, it is the duration of a swing as a fraction of the whole action, 0.3 by default.
---@param action cc.ActionInterval
---@param parameter number
---@return cc.EaseIn
function cc.EaseIn:create(action, parameter) end

---@class cc.EaseOut: cc.EaseRateAction
cc.EaseOut = {}

---`parameter` is the strength: 1 changes nothing, 2 is usual. For an elastic easing, it is the duration of a swing as a fraction of the whole action, 0.3 by default.
---@param action cc.ActionInterval
---@param parameter number
---@return cc.EaseOut
function cc.EaseOut:create(action, parameter) end

---@class cc.EaseInOut: cc.EaseRateAction
cc.EaseInOut = {}

---`parameter` is the strength: 1 changes nothing, 2 is usual. For an elastic easing, it is the duration of a swing as a fraction of the whole action, 0.3 by default.
---@param action cc.ActionInterval
---@param parameter number
---@return cc.EaseInOut
function cc.EaseInOut:create(action, parameter) end

---@class cc.EaseSineIn: cc.ActionEase
cc.EaseSineIn = {}

---@param action cc.ActionInterval
---@return cc.EaseSineIn
function cc.EaseSineIn:create(action) end

---@class cc.EaseSineOut: cc.ActionEase
cc.EaseSineOut = {}

---@param action cc.ActionInterval
---@return cc.EaseSineOut
function cc.EaseSineOut:create(action) end

---@class cc.EaseSineInOut: cc.ActionEase
cc.EaseSineInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseSineInOut
function cc.EaseSineInOut:create(action) end

---@class cc.EaseQuadraticActionIn: cc.ActionEase
cc.EaseQuadraticActionIn = {}

---@param action cc.ActionInterval
---@return cc.EaseQuadraticActionIn
function cc.EaseQuadraticActionIn:create(action) end

---@class cc.EaseQuadraticActionOut: cc.ActionEase
cc.EaseQuadraticActionOut = {}

---@param action cc.ActionInterval
---@return cc.EaseQuadraticActionOut
function cc.EaseQuadraticActionOut:create(action) end

---@class cc.EaseQuadraticActionInOut: cc.ActionEase
cc.EaseQuadraticActionInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseQuadraticActionInOut
function cc.EaseQuadraticActionInOut:create(action) end

---@class cc.EaseCubicActionIn: cc.ActionEase
cc.EaseCubicActionIn = {}

---@param action cc.ActionInterval
---@return cc.EaseCubicActionIn
function cc.EaseCubicActionIn:create(action) end

---@class cc.EaseCubicActionOut: cc.ActionEase
cc.EaseCubicActionOut = {}

---@param action cc.ActionInterval
---@return cc.EaseCubicActionOut
function cc.EaseCubicActionOut:create(action) end

---@class cc.EaseCubicActionInOut: cc.ActionEase
cc.EaseCubicActionInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseCubicActionInOut
function cc.EaseCubicActionInOut:create(action) end

---@class cc.EaseQuarticActionIn: cc.ActionEase
cc.EaseQuarticActionIn = {}

---@param action cc.ActionInterval
---@return cc.EaseQuarticActionIn
function cc.EaseQuarticActionIn:create(action) end

---@class cc.EaseQuarticActionOut: cc.ActionEase
cc.EaseQuarticActionOut = {}

---@param action cc.ActionInterval
---@return cc.EaseQuarticActionOut
function cc.EaseQuarticActionOut:create(action) end

---@class cc.EaseQuarticActionInOut: cc.ActionEase
cc.EaseQuarticActionInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseQuarticActionInOut
function cc.EaseQuarticActionInOut:create(action) end

---@class cc.EaseQuinticActionIn: cc.ActionEase
cc.EaseQuinticActionIn = {}

---@param action cc.ActionInterval
---@return cc.EaseQuinticActionIn
function cc.EaseQuinticActionIn:create(action) end

---@class cc.EaseQuinticActionOut: cc.ActionEase
cc.EaseQuinticActionOut = {}

---@param action cc.ActionInterval
---@return cc.EaseQuinticActionOut
function cc.EaseQuinticActionOut:create(action) end

---@class cc.EaseQuinticActionInOut: cc.ActionEase
cc.EaseQuinticActionInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseQuinticActionInOut
function cc.EaseQuinticActionInOut:create(action) end

---@class cc.EaseExponentialIn: cc.ActionEase
cc.EaseExponentialIn = {}

---@param action cc.ActionInterval
---@return cc.EaseExponentialIn
function cc.EaseExponentialIn:create(action) end

---@class cc.EaseExponentialOut: cc.ActionEase
cc.EaseExponentialOut = {}

---@param action cc.ActionInterval
---@return cc.EaseExponentialOut
function cc.EaseExponentialOut:create(action) end

---@class cc.EaseExponentialInOut: cc.ActionEase
cc.EaseExponentialInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseExponentialInOut
function cc.EaseExponentialInOut:create(action) end

---@class cc.EaseCircleActionIn: cc.ActionEase
cc.EaseCircleActionIn = {}

---@param action cc.ActionInterval
---@return cc.EaseCircleActionIn
function cc.EaseCircleActionIn:create(action) end

---@class cc.EaseCircleActionOut: cc.ActionEase
cc.EaseCircleActionOut = {}

---@param action cc.ActionInterval
---@return cc.EaseCircleActionOut
function cc.EaseCircleActionOut:create(action) end

---@class cc.EaseCircleActionInOut: cc.ActionEase
cc.EaseCircleActionInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseCircleActionInOut
function cc.EaseCircleActionInOut:create(action) end

---@class cc.EaseBackIn: cc.ActionEase
cc.EaseBackIn = {}

---@param action cc.ActionInterval
---@return cc.EaseBackIn
function cc.EaseBackIn:create(action) end

---@class cc.EaseBackOut: cc.ActionEase
cc.EaseBackOut = {}

---@param action cc.ActionInterval
---@return cc.EaseBackOut
function cc.EaseBackOut:create(action) end

---@class cc.EaseBackInOut: cc.ActionEase
cc.EaseBackInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseBackInOut
function cc.EaseBackInOut:create(action) end

---@class cc.EaseBounce: cc.ActionEase
cc.EaseBounce = {}

---@class cc.EaseBounceIn: cc.EaseBounce
cc.EaseBounceIn = {}

---@param action cc.ActionInterval
---@return cc.EaseBounceIn
function cc.EaseBounceIn:create(action) end

---@class cc.EaseBounceOut: cc.EaseBounce
cc.EaseBounceOut = {}

---@param action cc.ActionInterval
---@return cc.EaseBounceOut
function cc.EaseBounceOut:create(action) end

---@class cc.EaseBounceInOut: cc.EaseBounce
cc.EaseBounceInOut = {}

---@param action cc.ActionInterval
---@return cc.EaseBounceInOut
function cc.EaseBounceInOut:create(action) end

---@class cc.EaseElastic: cc.ActionEase
cc.EaseElastic = {}

---duration of a swing, as a fraction of the whole
---@return number
function cc.EaseElastic:getPeriod() end

---duration of a swing, as a fraction of the whole
---@param period number
function cc.EaseElastic:setPeriod(period) end

---@class cc.EaseElasticIn: cc.EaseElastic
cc.EaseElasticIn = {}

---`parameter` is the strength: 1 changes nothing, 2 is usual. For an elastic easing, it is the duration of a swing as a fraction of the whole action, 0.3 by default.
---@param action cc.ActionInterval
---@param parameter? number
---@return cc.EaseElasticIn
function cc.EaseElasticIn:create(action, parameter) end

---@class cc.EaseElasticOut: cc.EaseElastic
cc.EaseElasticOut = {}

---`parameter` is the strength: 1 changes nothing, 2 is usual. For an elastic easing, it is the duration of a swing as a fraction of the whole action, 0.3 by default.
---@param action cc.ActionInterval
---@param parameter? number
---@return cc.EaseElasticOut
function cc.EaseElasticOut:create(action, parameter) end

---@class cc.EaseElasticInOut: cc.EaseElastic
cc.EaseElasticInOut = {}

---`parameter` is the strength: 1 changes nothing, 2 is usual. For an elastic easing, it is the duration of a swing as a fraction of the whole action, 0.3 by default.
---@param action cc.ActionInterval
---@param parameter? number
---@return cc.EaseElasticInOut
function cc.EaseElasticInOut:create(action, parameter) end

---The progress follows a cubic Bezier curve with four control values.
---@class cc.EaseBezierAction: cc.ActionEase
cc.EaseBezierAction = {}

---@param action cc.ActionInterval
---@return cc.EaseBezierAction
function cc.EaseBezierAction:create(action) end

---@param a number
---@param b number
---@param c number
---@param d number
function cc.EaseBezierAction:setBezierParamer(a, b, c, d) end

---A curve from (0, 0) to (1, 1) with two control points, like `cubic-bezier` in CSS.
---@class cc.EaseUnitBezierAction: cc.ActionEase
cc.EaseUnitBezierAction = {}

---@param action cc.ActionInterval
---@return cc.EaseUnitBezierAction
function cc.EaseUnitBezierAction:create(action) end

---@param x1 number
---@param y1 number
---@param x2 number
---@param y2 number
function cc.EaseUnitBezierAction:setBezierParamer(x1, y1, x2, y2) end

---A curve through keys. Each key has a time, a value, and two control values: `arriving` shapes the curve before the key, `leaving` the curve after it.
---@class cc.EaseSuperUnitBezierAction: cc.ActionEase
cc.EaseSuperUnitBezierAction = {}

---@param action cc.ActionInterval
---@return cc.EaseSuperUnitBezierAction
function cc.EaseSuperUnitBezierAction:create(action) end

---@param time number
---@param value number
---@param arriving number
---@param leaving number
function cc.EaseSuperUnitBezierAction:addKey(time, value, arriving, leaving) end

---Shows an image of the window on a grid of cells. A NodeGrid draws its children into this image, and a GridAction distorts the grid.
---@class cc.GridBase: cc.Ref
cc.GridBase = {}

---@return boolean
function cc.GridBase:isActive() end

---@param active boolean
function cc.GridBase:setActive(active) end

---Number of further actions that start with the current shape of the grid.
---@return number
function cc.GridBase:getReuseGrid() end

---Number of further actions that start with the current shape of the grid.
---@param times number
function cc.GridBase:setReuseGrid(times) end

---in cells
---@return {width: number, height: number}
function cc.GridBase:getGridSize() end

---in cells
---@param gridSize {width: number, height: number}
function cc.GridBase:setGridSize(gridSize) end

---the size of a cell, in points
---@return {x: number, y: number}
function cc.GridBase:getStep() end

---the size of a cell, in points
---@param step {x: number, y: number}
function cc.GridBase:setStep(step) end

---whether the texture's first row is the top row
---@return boolean
function cc.GridBase:isTextureFlipped() end

---whether the texture's first row is the top row
---@param flipped boolean
function cc.GridBase:setTextureFlipped(flipped) end

function cc.GridBase:beforeDraw() end

---shows the grid at the global Z order of the target
---@param target cc.Node
function cc.GridBase:afterDraw(target) end

function cc.GridBase:blit() end

function cc.GridBase:reuse() end

---makes the grid flat again
function cc.GridBase:calculateVertexPoints() end

---later drawing has no perspective
function cc.GridBase:set2DProjection() end

---@param gridSize {width: number, height: number}
---@return boolean
function cc.GridBase:initWithSize(gridSize) end

---@param gridSize {width: number, height: number}
---@param texture cc.Texture2D
---@param flipped boolean
---@return boolean
function cc.GridBase:initWithSize(gridSize, texture, flipped) end

---With a texture, the image is copied into this texture and shown from there. Nil if the grid has no cells, or more than 65,536.
---@param gridSize {width: number, height: number}
---@return cc.GridBase
function cc.GridBase:create(gridSize) end

---With a texture, the image is copied into this texture and shown from there. Nil if the grid has no cells, or more than 65,536.
---@param gridSize {width: number, height: number}
---@param texture cc.Texture2D
---@param flipped boolean
---@return cc.GridBase
function cc.GridBase:create(gridSize, texture, flipped) end

---@class cc.Grid3D: cc.GridBase
cc.Grid3D = {}

---@param gridSize {width: number, height: number}
---@return cc.Grid3D
function cc.Grid3D:create(gridSize) end

---@param gridSize {width: number, height: number}
---@param texture cc.Texture2D
---@param flipped boolean
---@return cc.Grid3D
function cc.Grid3D:create(gridSize, texture, flipped) end

---@class cc.TiledGrid3D: cc.GridBase
cc.TiledGrid3D = {}

---@param gridSize {width: number, height: number}
---@return cc.TiledGrid3D
function cc.TiledGrid3D:create(gridSize) end

---@param gridSize {width: number, height: number}
---@param texture cc.Texture2D
---@param flipped boolean
---@return cc.TiledGrid3D
function cc.TiledGrid3D:create(gridSize, texture, flipped) end

---Lets grid effects distort its children. Without an active effect, they are drawn as usual.
---@class cc.NodeGrid: cc.Node
cc.NodeGrid = {}

---@return cc.NodeGrid
function cc.NodeGrid:create() end

---Also draws this node, which isn't a child.
---@param target cc.Node|nil
function cc.NodeGrid:setTarget(target) end

---@return cc.GridBase|table
function cc.NodeGrid:getGrid() end

---@param grid cc.GridBase|nil
function cc.NodeGrid:setGrid(grid) end

---Base class of grid effects, which distort the children of a NodeGrid. On other nodes they do nothing. The result stays until a StopGrid action runs.
---@class cc.GridAction: cc.ActionInterval
cc.GridAction = {}

---nil while the action isn't running
---@return cc.GridBase|table
function cc.GridAction:getGrid() end

---the same effect backwards
---@return cc.GridAction|table
function cc.GridAction:reverse() end

---Base class of effects that compute the position of each corner, or of each tile.
---@class cc.Grid3DAction: cc.GridAction
cc.Grid3DAction = {}

---@return cc.Grid3D
function cc.Grid3DAction:getGrid() end

---Base class of effects that compute the position of each corner, or of each tile.
---@class cc.TiledGrid3DAction: cc.GridAction
cc.TiledGrid3DAction = {}

---@return cc.TiledGrid3D
function cc.TiledGrid3DAction:getGrid() end

---Ends the effects on a NodeGrid, so that its children are no longer distorted.
---@class cc.StopGrid: cc.ActionInstant
cc.StopGrid = {}

---@return cc.StopGrid
function cc.StopGrid:create() end

---Lets the next effects start with the current shape of the grid, instead of a flat grid. `times` is the number of these effects.
---@class cc.ReuseGrid: cc.ActionInstant
cc.ReuseGrid = {}

---@param times number
---@return cc.ReuseGrid
function cc.ReuseGrid:create(times) end

---Moves the window in waves, towards the viewer and back.
---@class cc.Waves3D: cc.Grid3DAction
cc.Waves3D = {}

---@return number
function cc.Waves3D:getAmplitude() end

---@param amplitude number
function cc.Waves3D:setAmplitude(amplitude) end

---A factor for the amplitude, for effects that grow or fade.
---@return number
function cc.Waves3D:getAmplitudeRate() end

---A factor for the amplitude, for effects that grow or fade.
---@param rate number
function cc.Waves3D:setAmplitudeRate(rate) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param swings number
---@param amplitude number
---@return cc.Waves3D
function cc.Waves3D:create(duration, gridSize, swings, amplitude) end

---Waves within the plane of the window. Its edges stay in place.
---@class cc.Liquid: cc.Grid3DAction
cc.Liquid = {}

---@return number
function cc.Liquid:getAmplitude() end

---@param amplitude number
function cc.Liquid:setAmplitude(amplitude) end

---A factor for the amplitude, for effects that grow or fade.
---@return number
function cc.Liquid:getAmplitudeRate() end

---A factor for the amplitude, for effects that grow or fade.
---@param rate number
function cc.Liquid:setAmplitudeRate(rate) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param swings number
---@param amplitude number
---@return cc.Liquid
function cc.Liquid:create(duration, gridSize, swings, amplitude) end

---Waves up and down, to the left and right, or both.
---@class cc.Waves: cc.Grid3DAction
cc.Waves = {}

---@return number
function cc.Waves:getAmplitude() end

---@param amplitude number
function cc.Waves:setAmplitude(amplitude) end

---A factor for the amplitude, for effects that grow or fade.
---@return number
function cc.Waves:getAmplitudeRate() end

---A factor for the amplitude, for effects that grow or fade.
---@param rate number
function cc.Waves:setAmplitudeRate(rate) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param waves number
---@param amplitude number
---@param horizontal boolean
---@param vertical boolean
---@return cc.Waves
function cc.Waves:create(duration, gridSize, waves, amplitude, horizontal, vertical) end

---Circular waves around a point, towards the viewer and back. They become weaker towards the radius.
---@class cc.Ripple3D: cc.Grid3DAction
cc.Ripple3D = {}

---@return number
function cc.Ripple3D:getAmplitude() end

---@param amplitude number
function cc.Ripple3D:setAmplitude(amplitude) end

---A factor for the amplitude, for effects that grow or fade.
---@return number
function cc.Ripple3D:getAmplitudeRate() end

---A factor for the amplitude, for effects that grow or fade.
---@param rate number
function cc.Ripple3D:setAmplitudeRate(rate) end

---@return {x: number, y: number}
function cc.Ripple3D:getPosition() end

---@param position {x: number, y: number}
function cc.Ripple3D:setPosition(position) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param position {x: number, y: number}
---@param radius number
---@param waves number
---@param amplitude number
---@return cc.Ripple3D
function cc.Ripple3D:create(duration, gridSize, position, radius, waves, amplitude) end

---Rotates the window around a point, to and fro. Parts far from this point rotate less. The amplitude is in radians.
---@class cc.Twirl: cc.Grid3DAction
cc.Twirl = {}

---@return number
function cc.Twirl:getAmplitude() end

---@param amplitude number
function cc.Twirl:setAmplitude(amplitude) end

---A factor for the amplitude, for effects that grow or fade.
---@return number
function cc.Twirl:getAmplitudeRate() end

---A factor for the amplitude, for effects that grow or fade.
---@param rate number
function cc.Twirl:setAmplitudeRate(rate) end

---@return {x: number, y: number}
function cc.Twirl:getPosition() end

---@param position {x: number, y: number}
function cc.Twirl:setPosition(position) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param position {x: number, y: number}
---@param swings number
---@param amplitude number
---@return cc.Twirl
function cc.Twirl:create(duration, gridSize, position, swings, amplitude) end

---Shows a part of the window as through a lens.
---@class cc.Lens3D: cc.Grid3DAction
cc.Lens3D = {}

---strength of the lens; 0 for none
---@return number
function cc.Lens3D:getLensEffect() end

---strength of the lens; 0 for none
---@param lensEffect number
function cc.Lens3D:setLensEffect(lensEffect) end

---a concave lens shows its content smaller
---@param concave boolean
function cc.Lens3D:setConcave(concave) end

---@return {x: number, y: number}
function cc.Lens3D:getPosition() end

---@param position {x: number, y: number}
function cc.Lens3D:setPosition(position) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param position {x: number, y: number}
---@param radius number
---@return cc.Lens3D
function cc.Lens3D:create(duration, gridSize, position, radius) end

---@class cc.Shaky3D: cc.Grid3DAction
cc.Shaky3D = {}

---@param duration number
---@param gridSize {width: number, height: number}
---@param range number
---@param shakesZ boolean
---@return cc.Shaky3D
function cc.Shaky3D:create(duration, gridSize, range, shakesZ) end

---Flips the window around its vertical axis.
---@class cc.FlipX3D: cc.Grid3DAction
cc.FlipX3D = {}

---@param duration number
---@return cc.FlipX3D
function cc.FlipX3D:create(duration) end

---Flips the window around its horizontal axis.
---@class cc.FlipY3D: cc.FlipX3D
cc.FlipY3D = {}

---@param duration number
---@return cc.FlipY3D
function cc.FlipY3D:create(duration) end

---Turns the window over like the page of a book, from the lower right corner to the left.
---@class cc.PageTurn3D: cc.Grid3DAction
cc.PageTurn3D = {}

---@param duration number
---@param gridSize {width: number, height: number}
---@return cc.PageTurn3D
function cc.PageTurn3D:create(duration, gridSize) end

---@class cc.ShakyTiles3D: cc.TiledGrid3DAction
cc.ShakyTiles3D = {}

---@param duration number
---@param gridSize {width: number, height: number}
---@param range number
---@param shakesZ boolean
---@return cc.ShakyTiles3D
function cc.ShakyTiles3D:create(duration, gridSize, range, shakesZ) end

---Breaks the window into displaced tiles, which then stay as they are.
---@class cc.ShatteredTiles3D: cc.TiledGrid3DAction
cc.ShatteredTiles3D = {}

---@param duration number
---@param gridSize {width: number, height: number}
---@param range number
---@param shakesZ boolean
---@return cc.ShatteredTiles3D
function cc.ShatteredTiles3D:create(duration, gridSize, range, shakesZ) end

---Moves the tiles in waves, towards the viewer and back.
---@class cc.WavesTiles3D: cc.TiledGrid3DAction
cc.WavesTiles3D = {}

---@return number
function cc.WavesTiles3D:getAmplitude() end

---@param amplitude number
function cc.WavesTiles3D:setAmplitude(amplitude) end

---A factor for the amplitude, for effects that grow or fade.
---@return number
function cc.WavesTiles3D:getAmplitudeRate() end

---A factor for the amplitude, for effects that grow or fade.
---@param rate number
function cc.WavesTiles3D:setAmplitudeRate(rate) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param swings number
---@param amplitude number
---@return cc.WavesTiles3D
function cc.WavesTiles3D:create(duration, gridSize, swings, amplitude) end

---Each tile moves towards the viewer while its neighbours move away.
---@class cc.JumpTiles3D: cc.TiledGrid3DAction
cc.JumpTiles3D = {}

---@return number
function cc.JumpTiles3D:getAmplitude() end

---@param amplitude number
function cc.JumpTiles3D:setAmplitude(amplitude) end

---A factor for the amplitude, for effects that grow or fade.
---@return number
function cc.JumpTiles3D:getAmplitudeRate() end

---A factor for the amplitude, for effects that grow or fade.
---@param rate number
function cc.JumpTiles3D:setAmplitudeRate(rate) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param swings number
---@param amplitude number
---@return cc.JumpTiles3D
function cc.JumpTiles3D:create(duration, gridSize, swings, amplitude) end

---Every other row leaves the window to the left, the rest to the right.
---@class cc.SplitRows: cc.TiledGrid3DAction
cc.SplitRows = {}

---@param duration number
---@param rows number
---@return cc.SplitRows
function cc.SplitRows:create(duration, rows) end

---Every other column leaves the window downwards, the rest upwards.
---@class cc.SplitCols: cc.TiledGrid3DAction
cc.SplitCols = {}

---@param duration number
---@param columns number
---@return cc.SplitCols
function cc.SplitCols:create(duration, columns) end

---Hides the tiles one by one, in random order.
---@class cc.TurnOffTiles: cc.TiledGrid3DAction
cc.TurnOffTiles = {}

---@param position {x: number, y: number}
function cc.TurnOffTiles:turnOnTile(position) end

---@param position {x: number, y: number}
function cc.TurnOffTiles:turnOffTile(position) end

---Returns the numbers in a random order, which depends on the seed of this action.
---@param numbers number[]
---@param count number
---@return number[]
function cc.TurnOffTiles:shuffle(numbers, count) end

---each effect gets a different order
---@param duration number
---@param gridSize {width: number, height: number}
---@return cc.TurnOffTiles
function cc.TurnOffTiles:create(duration, gridSize) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param seed number
---@return cc.TurnOffTiles
function cc.TurnOffTiles:create(duration, gridSize, seed) end

---The tiles change places at random.
---@class cc.ShuffleTiles: cc.TiledGrid3DAction
cc.ShuffleTiles = {}

---how far the tile moves in total, in tiles
---@param position {width: number, height: number}
---@return {width: number, height: number}
function cc.ShuffleTiles:getDelta(position) end

---moves the tile by this offset, in points
---@param position {x: number, y: number}
---@param offset {x: number, y: number}
function cc.ShuffleTiles:placeTile(position, offset) end

---Returns the numbers in a random order, which depends on the seed of this action.
---@param numbers number[]
---@param count number
---@return number[]
function cc.ShuffleTiles:shuffle(numbers, count) end

---@param duration number
---@param gridSize {width: number, height: number}
---@param seed number
---@return cc.ShuffleTiles
function cc.ShuffleTiles:create(duration, gridSize, seed) end

---Tiles shrink to nothing: first in the lower left corner, last in the upper right one.
---@class cc.FadeOutTRTiles: cc.TiledGrid3DAction
cc.FadeOutTRTiles = {}

---@param position {x: number, y: number}
function cc.FadeOutTRTiles:turnOnTile(position) end

---@param position {x: number, y: number}
function cc.FadeOutTRTiles:turnOffTile(position) end

---@param position {x: number, y: number}
---@param size number
function cc.FadeOutTRTiles:transformTile(position, size) end

---the remaining size of a tile: 1 is the full size
---@param position {width: number, height: number}
---@param time number
---@return number
function cc.FadeOutTRTiles:testFunc(position, time) end

---@param duration number
---@param gridSize {width: number, height: number}
---@return cc.FadeOutTRTiles
function cc.FadeOutTRTiles:create(duration, gridSize) end

---Tiles shrink to nothing: first in the upper right corner, last in the lower left one.
---@class cc.FadeOutBLTiles: cc.FadeOutTRTiles
cc.FadeOutBLTiles = {}

---@param duration number
---@param gridSize {width: number, height: number}
---@return cc.FadeOutBLTiles
function cc.FadeOutBLTiles:create(duration, gridSize) end

---Rows close like blinds, from the bottom up.
---@class cc.FadeOutUpTiles: cc.FadeOutTRTiles
cc.FadeOutUpTiles = {}

---@param position {x: number, y: number}
---@param size number
function cc.FadeOutUpTiles:transformTile(position, size) end

---@param duration number
---@param gridSize {width: number, height: number}
---@return cc.FadeOutUpTiles
function cc.FadeOutUpTiles:create(duration, gridSize) end

---Rows close like blinds, from the top down.
---@class cc.FadeOutDownTiles: cc.FadeOutUpTiles
cc.FadeOutDownTiles = {}

---@param duration number
---@param gridSize {width: number, height: number}
---@return cc.FadeOutDownTiles
function cc.FadeOutDownTiles:create(duration, gridSize) end

---@class H3D
H3D = {}

---@return string
function H3D.getVersionString() end

---@param name string|number
---@return boolean
function H3D.checkExtension(name) end

---@param width number
---@param height number
---@return boolean
function H3D.init(width, height) end

function H3D.release() end

---@param pipeRes number
---@param width number
---@param height number
function H3D.resizePipelineBuffers(pipeRes, width, height) end

---@param cameraNode number
function H3D.render(cameraNode) end

---removes all nodes and resources
function H3D.clear() end

---removes all nodes, and all resources except pipelines
function H3D.removeSceneResource() end

---@return number, number, string
function H3D.getMessage() end

---@param option number
---@return number
function H3D.getOption(option) end

---@param option number
---@param value number
---@return boolean
function H3D.setOption(option, value) end

function H3D.showOverlays() end

function H3D.clearOverlays() end

---@param res number
---@return number
function H3D.getResType(res) end

---@param res number
---@return string
function H3D.getResName(res) end

---@param type number
---@param name string|number
---@return number
function H3D.findResource(type, name) end

---@param type number
---@param name string|number
---@param flags number
---@return number
function H3D.addResource(type, name, flags) end

---@param sourceRes number
---@param name string|number
---@return number
function H3D.cloneResource(sourceRes, name) end

---@param res number
---@return boolean
function H3D.removeResource(res) end

---@param res number
---@param data string|number
---@param size number
---@return boolean
function H3D.loadResource(res, data, size) end

---@param res number
function H3D.unloadResource(res) end

----2147483648 if there is no such parameter
---@param res number
---@param elem number
---@param elemIdx number
---@param param number
---@return number
function H3D.getResParamI(res, elem, elemIdx, param) end

---@param res number
---@param elem number
---@param elemIdx number
---@param param number
---@param value number
function H3D.setResParamI(res, elem, elemIdx, param, value) end

---Returns NaN if there is no such parameter.
---@param res number
---@param elem number
---@param elemIdx number
---@param param number
---@param compIdx number
---@return number
function H3D.getResParamF(res, elem, elemIdx, param, compIdx) end

---@param res number
---@param elem number
---@param elemIdx number
---@param param number
---@param compIdx number
---@param value number
function H3D.setResParamF(res, elem, elemIdx, param, compIdx, value) end

---@param res number
---@param elem number
---@param elemIdx number
---@param param number
---@return string
function H3D.getResParamStr(res, elem, elemIdx, param) end

---@param res number
---@param elem number
---@param elemIdx number
---@param param number
---@param value string|number
function H3D.setResParamStr(res, elem, elemIdx, param, value) end

---returns the element's index, or -1
---@param res number
---@param elem number
---@param param number
---@param value string|number
---@return number
function H3D.findResElem(res, elem, param, value) end

function H3D.getResourceData() end

function H3D.updateResourceData() end

---@param index number
---@return number
function H3D.queryUnloadedResource(index) end

function H3D.releaseUnusedResources() end

function H3D.createTexture2D() end

---@param vertPreamble string|number
---@param fragPreamble string|number
function H3D.setShaderPreambles(vertPreamble, fragPreamble) end

---@param materialRes number
---@param name string|number
---@param a number
---@param b number
---@param c number
---@param d number
---@return boolean
function H3D.setMaterialUniform(materialRes, name, a, b, c, d) end

function H3D.getPipelineRenderTargetData() end

---@param node number
---@return number
function H3D.getNodeType(node) end

---@param node number
---@param param number
---@return string
function H3D.getNodeParamstr(node, param) end

---@param node number
---@param param number
---@param value string|number
function H3D.setNodeParamstr(node, param, value) end

---@param node number
---@return number
function H3D.getNodeParent(node) end

---@param node number
---@param parent number
---@return boolean
function H3D.setNodeParent(node, parent) end

---@param node number
---@param index number
---@return number
function H3D.getNodeChild(node, index) end

---@param parent number
---@param sceneGraphRes number
---@return number
function H3D.addNodes(parent, sceneGraphRes) end

---@param node number
function H3D.removeNode(node) end

---@param ... any
---@return boolean
function H3D.addCustomEffect(...) end

---@param node number
---@param slot number
---@return boolean
function H3D.removeCustomEffect(node, slot) end

---@param node number
---@return number
function H3D.getNodeFlags(node) end

---@param node number
---@param flags number
---@param recursive number
function H3D.setNodeFlags(node, flags, recursive) end

---@param node number
---@param reset number
---@return boolean
function H3D.checkNodeTransformFlag(node, reset) end

---@param node number
---@return number ...
function H3D.getNodeTransform(node) end

---@param node number
---@param tx number
---@param ty number
---@param tz number
---@param rx number
---@param ry number
---@param rz number
---@param sx number
---@param sy number
---@param sz number
function H3D.setNodeTransform(node, tx, ty, tz, rx, ry, rz, sx, sy, sz) end

---@param node number
---@param reflect boolean
function H3D.setNodeReflection(node, reflect) end

---@param node number
---@return number ...
function H3D.getNodeTransformMatrices(node) end

---@param node number
---@param ... number
function H3D.setNodeTransformMatrix(node, ...) end

---returns NaN if there is no such parameter
---@param node number
---@param param number
---@param compIdx number
---@return number
function H3D.getNodeParamf(node, param, compIdx) end

---@param node number
---@param param number
---@param compIdx number
---@param value number
function H3D.setNodeParamf(node, param, compIdx, value) end

----2147483648 if there is no such parameter
---@param node number
---@param param number
---@return number
function H3D.getNodeParami(node, param) end

---@param node number
---@param param number
---@param value number
function H3D.setNodeParami(node, param, value) end

---@param node number
---@return number ...
function H3D.getNodeAABB(node) end

---returns the number of nodes found
---@param startNode number
---@param name string|number
---@param type number
---@return number
function H3D.findNodes(startNode, name, type) end

---@param index number
---@return number
function H3D.getNodeFindResult(index) end

---Returns the number of hits.
---@param node number
---@param ox number
---@param oy number
---@param oz number
---@param dx number
---@param dy number
---@param dz number
---@param numNearest number
---@return number
function H3D.castRay(node, ox, oy, oz, dx, dy, dz, numNearest) end

---@param index number
---@return boolean, number ...
function H3D.getCastRayResult(index) end

---Returns -1 if the node isn't visible.
---@param node number
---@param cameraNode number
---@param checkOcclusion number
---@param calcLod number
---@return number
function H3D.checkNodeVisibility(node, cameraNode, checkOcclusion, calcLod) end

---@param parent number
---@param name string|number
---@return number
function H3D.addGroupNode(parent, name) end

---@param parent number
---@param name string|number
---@param geometryRes number
---@return number
function H3D.addModelNode(parent, name, geometryRes) end

---@param modelNode number
---@param stage number
---@param animationRes number
---@param layer number
---@param startNode string|number
---@param additive number
function H3D.setupModelAnimStage(modelNode, stage, animationRes, layer, startNode, additive) end

---@param modelNode number
---@param stage number
---@param time number
---@param weight number
function H3D.setModelAnimParams(modelNode, stage, time, weight) end

---@param modelNode number
---@param target string|number
---@param weight number
---@return boolean
function H3D.setModelMorpher(modelNode, target, weight) end

---@param parent number
---@param name string|number
---@param materialRes number
---@param batchStart number
---@param batchCount number
---@param vertRStart number
---@param vertREnd number
---@return number
function H3D.addMeshNode(parent, name, materialRes, batchStart, batchCount, vertRStart, vertREnd) end

---@param parent number
---@param name string|number
---@param jointIndex number
---@return number
function H3D.addJointNode(parent, name, jointIndex) end

---@param parent number
---@param name string|number
---@param materialRes number
---@param lightingContext string|number
---@param shadowContext string|number
---@return number
function H3D.addLightNode(parent, name, materialRes, lightingContext, shadowContext) end

---@param parent number
---@param name string|number
---@param pipelineRes number
---@return number
function H3D.addCameraNode(parent, name, pipelineRes) end

---@param cameraNode number
---@param fov number
---@param aspect number
---@param nearDist number
---@param farDist number
function H3D.setupCameraView(cameraNode, fov, aspect, nearDist, farDist) end

---@param parent number
---@param name string|number
---@param materialRes number
---@param particleEffectRes number
---@param maxCount number
---@param respawnCount number
---@return number
function H3D.addEmitterNode(parent, name, materialRes, particleEffectRes, maxCount, respawnCount) end

---@param emitterNode number
---@param timeDelta number
function H3D.updateEmitter(emitterNode, timeDelta) end

---@param modelNode number
---@param flags number
function H3D.updateModel(modelNode, flags) end

---@param camera number
---@return number ...
function H3D.getCameraProjectionMatrix(camera) end

---@class H3DUtils
H3DUtils = {}

---@param type number
---@return string
function H3DUtils.getResourcePath(type) end

---@param type number
---@param path string|number
function H3DUtils.setResourcePath(type, path) end

---@param contentDir string|number
function H3DUtils.loadResourcesFromDisk(contentDir) end

---@class _h3d
_h3d = {}

function _h3d.load_resource() end

---Lets developers inspect and control the running game. Commands are lines of text from a TCP connection, and run between two frames.
---@class cc.Console
cc.Console = {}

function cc.Console:stop() end

---0 selects a free port
---@param port number
---@return boolean
function cc.Console:listenOnTCP(port) end

---takes ownership of the socket
---@param socket number
---@return boolean
function cc.Console:listenOnFileDescriptor(socket) end

---Sends a log line to all clients, if one of them has called `debugmsg on`. Any thread may call this.
---@param text string|number
function cc.Console:log(text) end

---@param client number
---@param text string|number
function cc.Console:send(client, text) end

---@param seconds number
function cc.Console:wait(seconds) end

---@param command table
---@param handler function|nil
function cc.Console:addCommand(command, handler) end

---Base class of reference-counted objects. An object is deleted when its last reference is released.
---@class cc.Ref
cc.Ref = {}

---@return number
function cc.Ref:getReferenceCount() end

function cc.Ref:retain() end

function cc.Ref:release() end

---releases one reference at the end of the frame
---@return cc.Ref|table
function cc.Ref:autorelease() end

---Receives events of one kind. The dispatcher delivers to it while it is registered, enabled and not paused.
---@class cc.EventListener: cc.Ref
cc.EventListener = {}

---@param enabled boolean
function cc.EventListener:setEnabled(enabled) end

---@return boolean
function cc.EventListener:isEnabled() end

---with the same callbacks, not yet registered
---@return cc.EventListener|table
function cc.EventListener:clone() end

---false without callbacks; then the dispatcher refuses it
---@return boolean
function cc.EventListener:checkAvailable() end

---Has no effect: as on a phone, no key events are sent.
---@class cc.EventListenerKeyboard: cc.EventListener
cc.EventListenerKeyboard = {}

---@return cc.EventListenerKeyboard
function cc.EventListenerKeyboard:create() end

---@return cc.EventListener|table
function cc.EventListenerKeyboard:clone() end

---@param handler function
---@param event number # 38 onKeyPressed, 39 onKeyReleased
function cc.EventListenerKeyboard:registerScriptHandler(handler, event) end

---Has no effect: no mouse events are sent. Use touches.
---@class cc.EventListenerMouse: cc.EventListener
cc.EventListenerMouse = {}

---@return cc.EventListenerMouse
function cc.EventListenerMouse:create() end

---@return cc.EventListener|table
function cc.EventListenerMouse:clone() end

---@param handler function
---@param event number # 48 onMouseDown, 49 onMouseUp, 50 onMouseMove, 51 onMouseScroll
function cc.EventListenerMouse:registerScriptHandler(handler, event) end

---Receives each touch by itself. It gets only the touches that its onTouchBegan has claimed by returning true.
---@class cc.EventListenerTouchOneByOne: cc.EventListener
cc.EventListenerTouchOneByOne = {}

---@return cc.EventListenerTouchOneByOne
function cc.EventListenerTouchOneByOne:create() end

---also gets the rest of the touches that this one has claimed
---@return cc.EventListener|table
function cc.EventListenerTouchOneByOne:clone() end

---@return boolean
function cc.EventListenerTouchOneByOne:isSwallowTouches() end

---Whether the listeners behind this one don't get the touches that it claims. A change applies at once, also to current touches: a map can leave taps to the nodes behind it, and swallow a touch that begins to drag.
---@param swallow boolean
function cc.EventListenerTouchOneByOne:setSwallowTouches(swallow) end

---@param handler function
---@param event number # 40 onTouchBegan, 41 onTouchMoved, 42 onTouchEnded, 43 onTouchCancelled
function cc.EventListenerTouchOneByOne:registerScriptHandler(handler, event) end

---Receives all touches of an event with one call, except for swallowed ones.
---@class cc.EventListenerTouchAllAtOnce: cc.EventListener
cc.EventListenerTouchAllAtOnce = {}

---@return cc.EventListenerTouchAllAtOnce
function cc.EventListenerTouchAllAtOnce:create() end

---@return cc.EventListener|table
function cc.EventListenerTouchAllAtOnce:clone() end

---@param handler function
---@param event number # 44 onTouchesBegan, 45 onTouchesMoved, 46 onTouchesEnded, 47 onTouchesCancelled
function cc.EventListenerTouchAllAtOnce:registerScriptHandler(handler, event) end

---Receives the samples of the accelerometer. Its function gets the event, x, y, z and the time. First, switch the sensor on with `setAccelerometerEnabled(true)` of a layer.
---@class cc.EventListenerAcceleration: cc.EventListener
cc.EventListenerAcceleration = {}

---@param handler function
---@return cc.EventListener|table
function cc.EventListenerAcceleration:create(handler) end

---Receives the custom events with one name.
---@class cc.EventListenerCustom: cc.EventListener
cc.EventListenerCustom = {}

---@param eventName string|number
---@param callback function
---@return cc.EventListenerCustom
function cc.EventListenerCustom:create(eventName, callback) end

---Has no effect: scripts can't listen to changes of the focus.
---@class cc.EventListenerFocus: cc.EventListener
cc.EventListenerFocus = {}

---Base of all events. A script may keep an event and send it again.
---@class cc.Event: cc.Ref
cc.Event = {}

---@return number # 0 touch, 1 keyboard, 2 acceleration, 3 mouse, 4 focus, 5 custom
function cc.Event:getType() end

---@return boolean
function cc.Event:isStopped() end

function cc.Event:stopPropagation() end

---of the running listener; nil if it has no node
---@return cc.Node|table
function cc.Event:getCurrentTarget() end

---@class cc.EventTouch: cc.Event
cc.EventTouch = {}

---@return number # 0 began, 1 moved, 2 ended, 3 cancelled
function cc.EventTouch:getEventCode() end

---@param code number # 0 began, 1 moved, 2 ended, 3 cancelled
function cc.EventTouch:setEventCode(code) end

---@return cc.EventTouch
function cc.EventTouch:new() end

---@class cc.EventKeyboard: cc.Event
cc.EventKeyboard = {}

---@class cc.EventMouse: cc.Event
cc.EventMouse = {}

---@return number
function cc.EventMouse:getMouseButton() end

---@param button number
function cc.EventMouse:setMouseButton(button) end

---@return number
function cc.EventMouse:getCursorX() end

---@return number
function cc.EventMouse:getCursorY() end

---@param x number
---@param y number
function cc.EventMouse:setCursorPosition(x, y) end

---@return number
function cc.EventMouse:getScrollX() end

---@return number
function cc.EventMouse:getScrollY() end

---@param scrollX number
---@param scrollY number
function cc.EventMouse:setScrollData(scrollX, scrollY) end

---@param type number # 0 mouse none, 1 mouse down, 2 mouse up, 3 mouse move, 4 mouse scroll
---@return cc.EventMouse
function cc.EventMouse:new(type) end

---@class cc.EventAcceleration: cc.Event
cc.EventAcceleration = {}

---@class cc.EventCustom: cc.Event
cc.EventCustom = {}

---@return string
function cc.EventCustom:getEventName() end

---@param eventName string|number
---@return cc.EventCustom
function cc.EventCustom:new(eventName) end

---@class cc.EventFocus: cc.Event
cc.EventFocus = {}

---One finger on the screen. Its id, from 0 to 4, is free for another touch after its end.
---@class cc.Touch: cc.Ref
cc.Touch = {}

---@return cc.Touch
function cc.Touch:create() end

---@param id number
---@param x number
---@param y number
function cc.Touch:setTouchInfo(id, x, y) end

---@return {x: number, y: number}
function cc.Touch:getLocation() end

---the upper left corner of the window when the touch begins
---@return {x: number, y: number}
function cc.Touch:getPreviousLocation() end

---@return {x: number, y: number}
function cc.Touch:getStartLocation() end

---@return {x: number, y: number}
function cc.Touch:getDelta() end

---@return {x: number, y: number}
function cc.Touch:getLocationInView() end

---@return {x: number, y: number}
function cc.Touch:getPreviousLocationInView() end

---@return {x: number, y: number}
function cc.Touch:getStartLocationInView() end

---@return number
function cc.Touch:getId() end

---has no effect
---@return boolean
function cc.Touch:init() end

---@return cc.Touch
function cc.Touch:new() end

---Sends every event to its listeners: first those with a priority below 0, then those of nodes, beginning with the topmost node, then the rest. Handlers may add and remove listeners. A listener that was added during an event gets the next one.
---@class cc.EventDispatcher: cc.Ref
cc.EventDispatcher = {}

---the end of a transition to another scene enables it again
---@param enabled boolean
function cc.EventDispatcher:setEnabled(enabled) end

---@return boolean
function cc.EventDispatcher:isEnabled() end

---@param listener cc.EventListener
---@param node cc.Node
function cc.EventDispatcher:addEventListenerWithSceneGraphPriority(listener, node) end

---Any priority but 0. The listener stays in later scenes until you remove it.
---@param listener cc.EventListener
---@param fixedPriority number
function cc.EventDispatcher:addEventListenerWithFixedPriority(listener, fixedPriority) end

---@param listener cc.EventListener|nil
---@param fixedPriority number
function cc.EventDispatcher:setPriority(listener, fixedPriority) end

---@param listener cc.EventListener
function cc.EventDispatcher:removeEventListener(listener) end

---@param type number # 0 unknown, 1 touch one by one, 2 touch all at once, 3 keyboard, 4 mouse, 5 acceleration, 7 custom
function cc.EventDispatcher:removeEventListenersForType(type) end

---@param eventName string|number
function cc.EventDispatcher:removeCustomEventListeners(eventName) end

---Keeps the listeners for "event_come_to_foreground" and "event_come_to_background".
function cc.EventDispatcher:removeAllEventListeners() end

---@param event cc.Event
function cc.EventDispatcher:dispatchEvent(event) end

---@param target cc.Node
---@param recursive? boolean
function cc.EventDispatcher:pauseEventListenersForTarget(target, recursive) end

---@param target cc.Node
---@param recursive? boolean
function cc.EventDispatcher:resumeEventListenersForTarget(target, recursive) end

---@param target cc.Node
---@param recursive? boolean
function cc.EventDispatcher:removeEventListenersForTarget(target, recursive) end

---Returns a listener that never calls the function. Use cc.EventListenerCustom:create instead.
---@param name string|number
---@param callback any
---@return cc.EventListenerCustom|table
function cc.EventDispatcher:addCustomEventListener(name, callback) end

---@return cc.EventDispatcher
function cc.EventDispatcher:new() end

---Finds files by relative names in a list of search paths, and reads them. Signed files are decrypted and decompressed.
---@class cc.FileUtils
cc.FileUtils = {}

---@return cc.FileUtils
function cc.FileUtils:getInstance() end

---resets the search paths and file names; the object still exists
function cc.FileUtils:destroyInstance() end

---Returns `filename` itself when there is no such file.
---@param filename string|number
---@return string
function cc.FileUtils:fullPathForFilename(filename) end

---@param filename string|number
---@param relativeFile string|number
---@return string
function cc.FileUtils:fullPathFromRelativeFile(filename, relativeFile) end

---@param filename string|number
---@return string
function cc.FileUtils:fullPathForFilenameInAsset(filename) end

---"" is the game's folder
---@return string
function cc.FileUtils:getDefaultResRootPath() end

---@return string
function cc.FileUtils:getWritablePath() end

---@param filename string|number
---@return boolean
function cc.FileUtils:isFileExist(filename) end

---@param path string|number
---@return boolean
function cc.FileUtils:isAbsolutePath(path) end

---needed after files were added or removed
function cc.FileUtils:purgeCachedEntries() end

---@return string[]
function cc.FileUtils:getSearchPaths() end

---@param searchPaths (string|number)[]
function cc.FileUtils:setSearchPaths(searchPaths) end

---@param path string|number
function cc.FileUtils:addSearchPath(path) end

---@return string[]
function cc.FileUtils:getSearchResolutionsOrder() end

---@param directories (string|number)[]
function cc.FileUtils:setSearchResolutionsOrder(directories) end

---@param directory string|number
function cc.FileUtils:addSearchResolutionsOrder(directory) end

---@param dictionary table
function cc.FileUtils:setFilenameLookupDictionary(dictionary) end

---@param notify boolean
function cc.FileUtils:setPopupNotify(notify) end

---@return boolean
function cc.FileUtils:isPopupNotify() end

---@param filename string|number
---@return table
function cc.FileUtils:getValueMapFromFile(filename) end

---@param filename string|number
---@return table
function cc.FileUtils:getValueVectorFromFile(filename) end

---writes a property list in XML
---@param dict table
---@param fullPath string|number
---@return boolean
function cc.FileUtils:writeToFile(dict, fullPath) end

---@param assetName string|number
---@param targetPath string|number
---@return boolean
function cc.FileUtils:copyFileInAsset(assetName, targetPath) end

---Returns the text of a file up to its first zero byte. Use io.open(path, 'rb') for binary files.
---@param filename string|number
---@return string
function cc.FileUtils:getStringFromFile(filename) end

---@param filename string|number
function cc.FileUtils:loadFilenameLookup(filename) end

---Stores small settings permanently. A stored value of another type is converted.
---@class cc.UserDefault
cc.UserDefault = {}

---@return cc.UserDefault
function cc.UserDefault:getInstance() end

function cc.UserDefault:destroyInstance() end

---all settings are on disk when this returns
function cc.UserDefault:flush() end

---@return string
function cc.UserDefault:getXMLFilePath() end

---@return boolean
function cc.UserDefault:isXMLFileExist() end

---@param key string|number
---@param value boolean
function cc.UserDefault:setBoolForKey(key, value) end

---keeps whole numbers up to 2^53
---@param key string|number
---@param value number
function cc.UserDefault:setIntegerForKey(key, value) end

---@param key string|number
---@param value number
function cc.UserDefault:setFloatForKey(key, value) end

---@param key string|number
---@param value number
function cc.UserDefault:setDoubleForKey(key, value) end

---@param key string|number
---@param value string|number
function cc.UserDefault:setStringForKey(key, value) end

---@param key string|number
---@param defaultValue? boolean
---@return boolean
function cc.UserDefault:getBoolForKey(key, defaultValue) end

---@param key string|number
---@param defaultValue? number
---@return number
function cc.UserDefault:getIntegerForKey(key, defaultValue) end

---@param key string|number
---@param defaultValue? number
---@return number
function cc.UserDefault:getFloatForKey(key, defaultValue) end

---@param key string|number
---@param defaultValue? number
---@return number
function cc.UserDefault:getDoubleForKey(key, defaultValue) end

---@param key string|number
---@param defaultValue? string|number
---@return string
function cc.UserDefault:getStringForKey(key, defaultValue) end

---Stores the Lua functions that handle the events of an object, one for each type of event. They are removed when the object is destroyed.
---@class ScriptHandlerMgr
ScriptHandlerMgr = {}

---@return ScriptHandlerMgr
function ScriptHandlerMgr:getInstance() end

---Replaces an earlier one.
---@param object any
---@param handler function
---@param type number
function ScriptHandlerMgr:addObjectHandler(object, handler, type) end

---@param object any
---@param type number
function ScriptHandlerMgr:removeObjectHandler(object, type) end

---@param object any
function ScriptHandlerMgr:removeObjectAllHandlers(object) end

---A node as large as the window. It can receive touches and accelerometer events, but never keys.
---@class cc.Layer: cc.Node
cc.Layer = {}

---@return cc.Layer
function cc.Layer:create() end

---@param handler function
---@param isMultiTouch? boolean
---@param priority? number
---@param swallows? boolean
function cc.Layer:registerScriptTouchHandler(handler, isMultiTouch, priority, swallows) end

---@param handler function
function cc.Layer:registerScriptKeypadHandler(handler) end

---@param handler function
function cc.Layer:registerScriptAccelerateHandler(handler) end

---Removes the Lua function and its event listener.
function cc.Layer:unregisterScriptTouchHandler() end

---Removes the Lua function and its event listener.
function cc.Layer:unregisterScriptKeypadHandler() end

---Removes the Lua function and its event listener.
function cc.Layer:unregisterScriptAccelerateHandler() end

---@param enabled boolean
function cc.Layer:setTouchEnabled(enabled) end

---@param mode number # 0 all at once, 1 one by one
function cc.Layer:setTouchMode(mode) end

---With single touches: whether a touch that this layer claims is kept from the nodes below.
---@param swallows boolean
function cc.Layer:setSwallowsTouches(swallows) end

---has no effect: as on a phone, no key events are sent
---@param enabled boolean
function cc.Layer:setKeyboardEnabled(enabled) end

---switches the sensor on, also for other listeners
---@param enabled boolean
function cc.Layer:setAccelerometerEnabled(enabled) end

---@param seconds number
function cc.Layer:setAccelerometerInterval(seconds) end

---@return boolean
function cc.Layer:isTouchEnabled() end

---@return number # 0 all at once, 1 one by one
function cc.Layer:getTouchMode() end

---@return boolean
function cc.Layer:isSwallowsTouches() end

---@return boolean
function cc.Layer:isKeyboardEnabled() end

---@return boolean
function cc.Layer:isAccelerometerEnabled() end

---A rectangle of one colour.
---@class cc.LayerColor: cc.Layer
cc.LayerColor = {}

---@param width number
function cc.LayerColor:changeWidth(width) end

---@param height number
function cc.LayerColor:changeHeight(height) end

---@param width number
---@param height number
function cc.LayerColor:changeWidthAndHeight(width, height) end

---@param color? {r: number, g: number, b: number, a: number}
---@return cc.LayerColor
function cc.LayerColor:create(color) end

---@param color {r: number, g: number, b: number, a: number}
---@param width number
---@param height number
---@return cc.LayerColor
function cc.LayerColor:create(color, width, height) end

---@param source number
---@param destination number
function cc.LayerColor:setBlendFunc(source, destination) end

---A rectangle with a linear colour gradient. It leads from the node's own colour to the end colour, along a vector.
---@class cc.LayerGradient: cc.LayerColor
cc.LayerGradient = {}

---@return {r: number, g: number, b: number}
function cc.LayerGradient:getStartColor() end

---@param color {r: number, g: number, b: number}
function cc.LayerGradient:setStartColor(color) end

---@return {r: number, g: number, b: number}
function cc.LayerGradient:getEndColor() end

---@param color {r: number, g: number, b: number}
function cc.LayerGradient:setEndColor(color) end

---@return number
function cc.LayerGradient:getStartOpacity() end

---@param opacity number
function cc.LayerGradient:setStartOpacity(opacity) end

---@return number
function cc.LayerGradient:getEndOpacity() end

---@param opacity number
function cc.LayerGradient:setEndOpacity(opacity) end

---@return {x: number, y: number}
function cc.LayerGradient:getVector() end

---@param vector {x: number, y: number}
function cc.LayerGradient:setVector(vector) end

---@return boolean
function cc.LayerGradient:isCompressedInterpolation() end

---Whether the rectangle shows both full colours at any angle of the gradient; otherwise, only along its diagonals. On by default.
---@param compressed boolean
function cc.LayerGradient:setCompressedInterpolation(compressed) end

---@return cc.LayerGradient
function cc.LayerGradient:create() end

---@param start {r: number, g: number, b: number, a: number}
---@param end_ {r: number, g: number, b: number, a: number}
---@param vector? {x: number, y: number}
---@return cc.LayerGradient
function cc.LayerGradient:create(start, end_, vector) end

---Draws a ribbon behind a finger on the screen, or behind each finger after `setMultipleEnabled(true)`. Hide the layer to stop it. To get its touches as well, call `registerScriptTouchHandler(handler, true)` and `setTouchEnabled(true)`.
---@class cc.TouchTrailLayer: cc.Layer
cc.TouchTrailLayer = {}

---@param enabled boolean
function cc.TouchTrailLayer:setMultipleEnabled(enabled) end

---@param textureFile string|number
---@param maxPoints? number
---@param width? number
---@param stepTime? number
---@param autoDim? boolean
---@param interpolate? boolean
---@return cc.TouchTrailLayer
function cc.TouchTrailLayer:create(textureFile, maxPoints, width, stepTime, autoDim, interpolate) end

---Shows one of several layers at a time.
---@class cc.LayerMultiplex: cc.Layer
cc.LayerMultiplex = {}

---@param layer cc.Layer
function cc.LayerMultiplex:addLayer(layer) end

---@param index number
function cc.LayerMultiplex:switchTo(index) end

---also releases the layer that was shown before
---@param index number
function cc.LayerMultiplex:switchToAndReleaseMe(index) end

---@param ... any
---@return cc.LayerMultiplex
function cc.LayerMultiplex:create(...) end

---Base of the items in a Menu. Derived classes show images or text.
---@class cc.MenuItem: cc.Node
cc.MenuItem = {}

---as a tap does: calls the callback, unless the item is disabled
function cc.MenuItem:activate() end

---called when a touch comes onto the item
function cc.MenuItem:selected() end

function cc.MenuItem:unselected() end

---@return boolean
function cc.MenuItem:isSelected() end

---@return boolean
function cc.MenuItem:isEnabled() end

---@param enabled boolean
function cc.MenuItem:setEnabled(enabled) end

---in the coordinates of the menu; ignores scale and rotation
---@return {x: number, y: number, width: number, height: number}
function cc.MenuItem:rect() end

---@param handler function
function cc.MenuItem:registerScriptTapHandler(handler) end

function cc.MenuItem:unregisterScriptTapHandler() end

---A menu item that shows a label or any other node. It grows while a touch is on it, and turns grey when it is disabled.
---@class cc.MenuItemLabel: cc.MenuItem
cc.MenuItemLabel = {}

---@return cc.Node|table
function cc.MenuItemLabel:getLabel() end

---@param label cc.Node|nil
function cc.MenuItemLabel:setLabel(label) end

---only if the node is a label
---@param text string|number
function cc.MenuItemLabel:setString(text) end

---@return {r: number, g: number, b: number}
function cc.MenuItemLabel:getDisabledColor() end

---used from the next setEnabled(false) on
---@param color {r: number, g: number, b: number}
function cc.MenuItemLabel:setDisabledColor(color) end

---@param label cc.Node|nil
---@return cc.MenuItemLabel
function cc.MenuItemLabel:create(label) end

---The same as MenuItemLabel. Scripts and scene files use this name as well.
---@class cc.MenuItemAtlasFont: cc.MenuItemLabel
cc.MenuItemAtlasFont = {}

---A menu item that shows text in a system font.
---@class cc.MenuItemFont: cc.MenuItemLabel
cc.MenuItemFont = {}

---@return number
function cc.MenuItemFont:getFontSize() end

---@param size number
function cc.MenuItemFont:setFontSize(size) end

---@return string
function cc.MenuItemFont:getFontName() end

---@param name string|number
function cc.MenuItemFont:setFontName(name) end

---@return number
function cc.MenuItemFont:getFontSizeObj() end

---@param size number
function cc.MenuItemFont:setFontSizeObj(size) end

---@return string
function cc.MenuItemFont:getFontNameObj() end

---@param name string|number
function cc.MenuItemFont:setFontNameObj(name) end

---@param text string|number
---@return cc.MenuItemFont
function cc.MenuItemFont:create(text) end

---A menu item with an image for each of its states. Only the normal image is needed; it sets the size of the item.
---@class cc.MenuItemSprite: cc.MenuItem
cc.MenuItemSprite = {}

---@return cc.Node|table
function cc.MenuItemSprite:getNormalImage() end

---@param image cc.Node|nil
function cc.MenuItemSprite:setNormalImage(image) end

---@return cc.Node|table
function cc.MenuItemSprite:getSelectedImage() end

---@param image cc.Node|nil
function cc.MenuItemSprite:setSelectedImage(image) end

---@return cc.Node|table
function cc.MenuItemSprite:getDisabledImage() end

---@param image cc.Node|nil
function cc.MenuItemSprite:setDisabledImage(image) end

---@param normal cc.Node|nil
---@param selected cc.Node|nil
---@param disabled? cc.Node|nil
---@return cc.MenuItemSprite
function cc.MenuItemSprite:create(normal, selected, disabled) end

---A menu item that loads the image for each of its states. If a file name is empty or the file is missing, that state has no image.
---@class cc.MenuItemImage: cc.MenuItemSprite
cc.MenuItemImage = {}

---@param frame cc.SpriteFrame|nil
function cc.MenuItemImage:setNormalSpriteFrame(frame) end

---@param frame cc.SpriteFrame|nil
function cc.MenuItemImage:setSelectedSpriteFrame(frame) end

---@param frame cc.SpriteFrame|nil
function cc.MenuItemImage:setDisabledSpriteFrame(frame) end

---@return cc.MenuItemImage
function cc.MenuItemImage:create() end

---@param normalImage string|number
---@param selectedImage string|number
---@param disabledImage? string|number
---@return cc.MenuItemImage
function cc.MenuItemImage:create(normalImage, selectedImage, disabledImage) end

---A menu item that shows one of several items, and the next one after each tap.
---@class cc.MenuItemToggle: cc.MenuItem
cc.MenuItemToggle = {}

---@param item cc.MenuItem
function cc.MenuItemToggle:addSubItem(item) end

---@param items cc.MenuItem[]
function cc.MenuItemToggle:setSubItems(items) end

---@return number
function cc.MenuItemToggle:getSelectedIndex() end

---ignored if there is no such item
---@param index number
function cc.MenuItemToggle:setSelectedIndex(index) end

---nil if there is none
---@return cc.MenuItem|table
function cc.MenuItemToggle:getSelectedItem() end

---@param ... any
---@return cc.MenuItemToggle
function cc.MenuItemToggle:create(...) end

---A menu of items that can be tapped. Its position is the middle of the window, and the items are placed relative to that. A touch that begins on an item may slide to another one. The item under the touch at its end is activated.
---@class cc.Menu: cc.Layer
cc.Menu = {}

---@return boolean
function cc.Menu:isEnabled() end

---doesn't end a touch that is already on an item
---@param enabled boolean
function cc.Menu:setEnabled(enabled) end

function cc.Menu:alignItemsVertically() end

---the first item at the top
---@param padding number
function cc.Menu:alignItemsVerticallyWithPadding(padding) end

function cc.Menu:alignItemsHorizontally() end

---the first item on the left
---@param padding number
function cc.Menu:alignItemsHorizontallyWithPadding(padding) end

---@param ... any
---@return cc.Menu
function cc.Menu:create(...) end

---@param ... any
function cc.Menu:alignItemsInColumns(...) end

---@param ... any
function cc.Menu:alignItemsInRows(...) end

---Triangles in the memory of the GPU, with a copy in main memory for `restore`.
---@class cc.Mesh: cc.Ref
cc.Mesh = {}

---Three numbers for each position and normal, two for each texture coordinate. Nil if the lengths of the lists don't match.
---@param positions number[]
---@param normals number[]
---@param texcoords number[]
---@param indices number[]
---@return cc.Mesh
function cc.Mesh:create(positions, normals, texcoords, indices) end

---after the GL context was lost
function cc.Mesh:restore() end

---@return number
function cc.Mesh:getMeshVertexAttribCount() end

---@param index number
---@return table
function cc.Mesh:getMeshVertexAttribute(index) end

---@param attrib number
---@return boolean
function cc.Mesh:hasVertexAttrib(attrib) end

---@return number
function cc.Mesh:getVertexSizeInBytes() end

---@return number
function cc.Mesh:getIndexCount() end

---@return number
function cc.Mesh:getPrimitiveType() end

---@return number
function cc.Mesh:getIndexFormat() end

---@return number
function cc.Mesh:getVertexBuffer() end

---@return number
function cc.Mesh:getIndexBuffer() end

---Shows a model from an OBJ file, without lighting and with one texture: that of the first group in the file. Without a texture, it is white. Sprites of the same file share their mesh.
---@class cc.Sprite3D: cc.Node
cc.Sprite3D = {}

---@return cc.Mesh
function cc.Sprite3D:getMesh() end

---@param modelPath string|number
---@param texturePath? string|number
---@return cc.Sprite3D
function cc.Sprite3D:create(modelPath, texturePath) end

---@param texture cc.Texture2D|nil
function cc.Sprite3D:setTexture(texture) end

---changes nothing if the image can't be loaded
---@param path string|number
function cc.Sprite3D:setTexture(path) end

---@return {src: number, dst: number}
function cc.Sprite3D:getBlendFunc() end

---@param blendFunc {src: number, dst: number}
function cc.Sprite3D:setBlendFunc(blendFunc) end

---Shows a 3D scene among 2D nodes, in their drawing order. Scripts add 3D nodes to the layer's group. These are seen from the front and without perspective, with one unit for each point. They follow the layer's position and scale in the window, but not its rotation. Transitions move the finished image as a whole.
---@class cc.Layer3D: cc.Node
cc.Layer3D = {}

---@return cc.Layer3D
function cc.Layer3D:create() end

---handle of the group for the game's 3D nodes; 0 before `init`
---@return number
function cc.Layer3D:get_camera() end

---@return cc.Layer3D
function cc.Layer3D:new() end

---Calls services such as sharing. See docs/services.md.
---@class LuaObjcBridge
LuaObjcBridge = {}

---@param ... any
---@return table
function LuaObjcBridge.callStaticMethod(...) end

---@param className table
---@param name table
---@param arguments table
---@return table
function LuaObjcBridge.callStaticMethod(className, name, arguments) end

---Keeps the files of a game up to date. If the text of the version file on a server differs from that of the installed version, the updater downloads a zip archive and unpacks it into the storage folder. After each check, this folder comes first in the search paths, also if the server can't be reached. Only after a new installation of the game, the server first has to confirm that this version is still the latest.
---@class cc.AssetsManager: cc.Node
cc.AssetsManager = {}

---@param packageUrl? string|number
---@param versionFileUrl? string|number
---@param storagePath? string|number
---@return cc.AssetsManager
function cc.AssetsManager:new(packageUrl, versionFileUrl, storagePath) end

---@param package string|number
---@param version string|number
---@param storage string|number
---@param onError any
---@param onProgress any
---@param onSuccess any
---@return cc.AssetsManager
function cc.AssetsManager:create(package, version, storage, onError, onProgress, onSuccess) end

---@param url string|number
function cc.AssetsManager:setPackageUrl(url) end

---@return string
function cc.AssetsManager:getPackageUrl() end

---@param url string|number
function cc.AssetsManager:setVersionFileUrl(url) end

---@return string
function cc.AssetsManager:getVersionFileUrl() end

---an absolute path; the folder is created when it is needed
---@param path string|number
function cc.AssetsManager:setStoragePath(path) end

---@return string
function cc.AssetsManager:getStoragePath() end

---0 for no limit
---@param seconds number
function cc.AssetsManager:setConnectionTimeout(seconds) end

---@return number
function cc.AssetsManager:getConnectionTimeout() end

---Returns whether the server has another version than the one that is installed. Blocks the game until the server has replied. If this returns false, the error handler (see setDelegate) is called in a later frame, with 1 if the version file can't be fetched, or with 2 if there is no new version.
---@return boolean
function cc.AssetsManager:checkUpdate() end

---the installed version; empty if there is none
---@return string
function cc.AssetsManager:getVersion() end

function cc.AssetsManager:deleteVersion() end

---Checks in the background whether the server has another version, and installs it. Afterwards, the handler for success or the one for errors is called (see setDelegate). The errors are 0 if a file can't be written, 1 if a download has failed, 2 if there is no new version, and 3 if the package can't be unpacked. The updater exists at least until then.
function cc.AssetsManager:update() end

---@param handler function|nil
---@param report number # 0 progress, 1 success, 2 error
function cc.AssetsManager:setDelegate(handler, report) end

---An HTTP request for scripts, similar to that of web browsers. After `send`, it exists at least until its reply arrives. Its handler is called for every reply, but not for a transfer that fails.
---@class cc.XMLHttpRequest: cc.Ref
---@field responseType number # 0 text, 1 array buffer, 4 json
---@field withCredentials boolean
---@field timeout number
---@field readyState number # 0 unsent, 1 opened, 4 done. read only. Only a reply with the status 200 sets the state to DONE and has a body. For any other reply, the status is 0.
---@field status number # read only
---@field statusText string # read only
---@field responseText string # read only
---@field response any # read only
cc.XMLHttpRequest = {}

---@return cc.XMLHttpRequest
function cc.XMLHttpRequest:new() end

---@param method string|number
---@param url string|number
---@param ... any
function cc.XMLHttpRequest:open(method, url, ...) end

---@param body string|number
function cc.XMLHttpRequest:send(body) end

---@param ... any
function cc.XMLHttpRequest:send(...) end

---has no effect
---@param ... any
function cc.XMLHttpRequest:abort(...) end

---Sets a request header. A second value of the same name is appended after a comma.
---@param name string|number
---@param value string|number
function cc.XMLHttpRequest:setRequestHeader(name, value) end

---@return string
function cc.XMLHttpRequest:getAllResponseHeaders() end

---Values contain everything after the colon, with the space before and the carriage return after the text.
---@param name string|number
---@return string
function cc.XMLHttpRequest:getResponseHeader(name) end

---@param handler function
function cc.XMLHttpRequest:registerScriptHandler(handler) end

function cc.XMLHttpRequest:unregisterScriptHandler() end

---A WebSocket that calls the functions that a script has registered for its events.
---@class cc.WebSocket
cc.WebSocket = {}

---@param url string|number
---@return table
function cc.WebSocket:create(url) end

---@param url string|number
---@param protocol string|number
---@return table
function cc.WebSocket:createByAProtocol(url, protocol) end

---@param url string|number
---@param protocols CCArray
---@return table
function cc.WebSocket:createByProtocolArray(url, protocols) end

---@return number # 0 connecting, 1 open, 2 closing, 3 closed
function cc.WebSocket:getReadyState() end

---Reports the event "close" at once, and drops all events that are waiting. Does nothing after the event "close" or "error". Messages that were sent before still go out in the background.
function cc.WebSocket:close() end

---sends text, or binary data if there is a zero byte
---@param bytes string|number
function cc.WebSocket:sendString(bytes) end

---@param handler function
---@param event number # 0 open, 1 message, 2 close, 3 error
function cc.WebSocket:registerScriptHandler(handler, event) end

---@param event number # 0 open, 1 message, 2 close, 3 error
function cc.WebSocket:unregisterScriptHandler(event) end

---Base class of everything in a scene. A node draws itself and its children. They move, rotate and scale with it, and it owns them.
---@class cc.Node: cc.Ref
cc.Node = {}

---@return cc.Node
function cc.Node:create() end

---@return string
function cc.Node:getDescription() end

---@param tag number
---@return cc.Node|table
function cc.Node:getChildByTag(tag) end

---@return (cc.Node|table)[]
function cc.Node:getChildren() end

---@return number
function cc.Node:getChildrenCount() end

---@return cc.Node|table
function cc.Node:getParent() end

---@return cc.Scene|table
function cc.Node:getScene() end

---@param child cc.Node
---@param localZOrder number
function cc.Node:reorderChild(child, localZOrder) end

---puts the children into drawing order; called before they are drawn
function cc.Node:sortAllChildren() end

function cc.Node:cleanup() end

---pauses the actions, timers and listeners of this node, but not of its children
function cc.Node:pause() end

function cc.Node:resume() end

---@return boolean
function cc.Node:isRunning() end

---removes the child from its former parent
---@param child cc.Node
---@param localZOrder? number
---@param tag? number
function cc.Node:addChild(child, localZOrder, tag) end

---`cleanup` as in removeFromParent
---@param child cc.Node
---@param cleanup? boolean
function cc.Node:removeChild(child, cleanup) end

---`cleanup` as in removeFromParent
---@param tag number
---@param cleanup? boolean
function cc.Node:removeChildByTag(tag, cleanup) end

---`cleanup` as in removeFromParent
---@param cleanup? boolean
function cc.Node:removeAllChildren(cleanup) end

---Also ends the actions and update functions of the node and its children, unless `cleanup` is false. Pass false only if you add the node again: until then, its actions keep it in memory.
---@param cleanup? boolean
function cc.Node:removeFromParent(cleanup) end

---@param parent cc.Node|nil
function cc.Node:setParent(parent) end

---@return number
function cc.Node:getTag() end

---@param tag number
function cc.Node:setTag(tag) end

---@param userObject cc.Ref|nil
function cc.Node:setUserObject(userObject) end

---@return number
function cc.Node:getLocalZOrder() end

---siblings with a higher value are drawn in front
---@param localZOrder number
function cc.Node:setLocalZOrder(localZOrder) end

---@param localZOrder number
function cc.Node:_setLocalZOrder(localZOrder) end

---@return number
function cc.Node:getGlobalZOrder() end

---A node with a higher global Z order is drawn in front of all others, and gets touches before them, whatever their parents are. The children of the node keep their own value, by default 0. The picture and the text of a widget are such children, so add the widget to a node in front instead.
---@param globalZOrder number
function cc.Node:setGlobalZOrder(globalZOrder) end

---@return number
function cc.Node:getOrderOfArrival() end

---Among siblings with the same Z order, a lower value is drawn first. A change takes effect when the siblings are sorted the next time, for example after another one was added.
---@param orderOfArrival number
function cc.Node:setOrderOfArrival(orderOfArrival) end

---@return boolean
function cc.Node:isVisible() end

---@param visible boolean
function cc.Node:setVisible(visible) end

---@param position {x: number, y: number}
function cc.Node:setPosition(position) end

---@param x number
---@param y number
function cc.Node:setPosition(x, y) end

---@return number, number
function cc.Node:getPosition() end

---Doesn't scale the picture of a sprite: call `setScale`. Widgets such as ccui.Button need `setSize`.
---@param contentSize {width: number, height: number}
function cc.Node:setContentSize(contentSize) end

---@param width number
---@param height number
function cc.Node:setContentSize(width, height) end

---(0, 0) is the lower left corner of the node, (1, 1) the upper right one.
---@param anchorPoint {x: number, y: number}
function cc.Node:setAnchorPoint(anchorPoint) end

---@param x number
---@param y number
function cc.Node:setAnchorPoint(x, y) end

---@param scale number
function cc.Node:setScale(scale) end

---@param scaleX number
---@param scaleY number
function cc.Node:setScale(scaleX, scaleY) end

---@return number
function cc.Node:getPositionX() end

---@param x number
function cc.Node:setPositionX(x) end

---@return number
function cc.Node:getPositionY() end

---@param y number
function cc.Node:setPositionY(y) end

---@return number
function cc.Node:getPositionZ() end

---also sets the global Z order
---@param positionZ number
function cc.Node:setPositionZ(positionZ) end

---@return {x: number, y: number, z: number}
function cc.Node:getPosition3D() end

---@param position {x: number, y: number, z: number}
function cc.Node:setPosition3D(position) end

---@return number
function cc.Node:getScale() end

---@return number
function cc.Node:getScaleX() end

---@param scaleX number
function cc.Node:setScaleX(scaleX) end

---@return number
function cc.Node:getScaleY() end

---@param scaleY number
function cc.Node:setScaleY(scaleY) end

---@return number
function cc.Node:getScaleZ() end

---@param scaleZ number
function cc.Node:setScaleZ(scaleZ) end

---@return number
function cc.Node:getRotation() end

---In degrees, clockwise.
---@param rotation number
function cc.Node:setRotation(rotation) end

---@return {x: number, y: number, z: number}
function cc.Node:getRotation3D() end

---In degrees. x and y rotate the node around its lower left corner, like a door. To rotate it around its centre, put it at the origin of a parent without a size, and rotate the parent.
---@param rotation {x: number, y: number, z: number}
function cc.Node:setRotation3D(rotation) end

---@return number
function cc.Node:getRotationSkewX() end

---@param rotationX number
function cc.Node:setRotationSkewX(rotationX) end

---@return number
function cc.Node:getRotationSkewY() end

---@param rotationY number
function cc.Node:setRotationSkewY(rotationY) end

---@return number
function cc.Node:getSkewX() end

---@param skewX number
function cc.Node:setSkewX(skewX) end

---@return number
function cc.Node:getSkewY() end

---@param skewY number
function cc.Node:setSkewY(skewY) end

---@return {x: number, y: number}
function cc.Node:getAnchorPoint() end

---@return {x: number, y: number}
function cc.Node:getAnchorPointInPoints() end

---@return {width: number, height: number}
function cc.Node:getContentSize() end

---If true, the position of the node is that of its lower left corner, not that of its anchor point. This is the default for layers and scenes.
---@param ignore boolean
function cc.Node:ignoreAnchorPointForPosition(ignore) end

---@return boolean
function cc.Node:isIgnoreAnchorPointForPosition() end

---in the parent's space
---@return {x: number, y: number, width: number, height: number}
function cc.Node:getBoundingBox() end

---@return number[]
function cc.Node:getNodeToParentTransform() end

---used until a property such as the position changes
---@param transform number[]
function cc.Node:setNodeToParentTransform(transform) end

---@return number[]
function cc.Node:getParentToNodeTransform() end

---@return number[]
function cc.Node:getNodeToWorldTransform() end

---@return number[]
function cc.Node:getWorldToNodeTransform() end

---@return {a: number, b: number, c: number, d: number, tx: number, ty: number}
function cc.Node:getNodeToParentAffineTransform() end

---@return {a: number, b: number, c: number, d: number, tx: number, ty: number}
function cc.Node:getParentToNodeAffineTransform() end

---@return {a: number, b: number, c: number, d: number, tx: number, ty: number}
function cc.Node:getNodeToWorldAffineTransform() end

---@return {a: number, b: number, c: number, d: number, tx: number, ty: number}
function cc.Node:getWorldToNodeAffineTransform() end

---@param other cc.Node
function cc.Node:copyAdditionalTransform(other) end

function cc.Node:updateTransform() end

---@param worldPoint {x: number, y: number}
---@return {x: number, y: number}
function cc.Node:convertToNodeSpace(worldPoint) end

---@param nodePoint {x: number, y: number}
---@return {x: number, y: number}
function cc.Node:convertToWorldSpace(nodePoint) end

---relative to the anchor point
---@param worldPoint {x: number, y: number}
---@return {x: number, y: number}
function cc.Node:convertToNodeSpaceAR(worldPoint) end

---@param nodePoint {x: number, y: number}
---@return {x: number, y: number}
function cc.Node:convertToWorldSpaceAR(nodePoint) end

---@param touch cc.Touch
---@return {x: number, y: number}
function cc.Node:convertTouchToNodeSpace(touch) end

---@param touch cc.Touch
---@return {x: number, y: number}
function cc.Node:convertTouchToNodeSpaceAR(touch) end

---Applied before the node's own transform; nil for none.
---@param additionalTransform {a: number, b: number, c: number, d: number, tx: number, ty: number}
function cc.Node:setAdditionalTransform(additionalTransform) end

---Applied before the node's own transform; nil for none.
---@param additionalTransform nil
function cc.Node:setAdditionalTransform(additionalTransform) end

function cc.Node:visit() end

---@param renderer any
---@param parentTransform number[]
---@param parentTransformUpdated boolean
function cc.Node:visit(renderer, parentTransform, parentTransformUpdated) end

function cc.Node:draw() end

---@param renderer any
---@param transform number[]
---@param transformUpdated boolean
function cc.Node:draw(renderer, transform, transformUpdated) end

---@return number
function cc.Node:getOpacity() end

---From 0, which is invisible, to 255. A large node costs as much time at 0 as at 255, so hide it instead.
---@param opacity number
function cc.Node:setOpacity(opacity) end

---@return number
function cc.Node:getDisplayedOpacity() end

---@param parentOpacity number
function cc.Node:updateDisplayedOpacity(parentOpacity) end

---@return boolean
function cc.Node:isCascadeOpacityEnabled() end

---@param enabled boolean
function cc.Node:setCascadeOpacityEnabled(enabled) end

---@return {r: number, g: number, b: number}
function cc.Node:getColor() end

---@param color {r: number, g: number, b: number}
function cc.Node:setColor(color) end

---@return {r: number, g: number, b: number}
function cc.Node:getDisplayedColor() end

---@param parentColor {r: number, g: number, b: number}
function cc.Node:updateDisplayedColor(parentColor) end

---@return boolean
function cc.Node:isCascadeColorEnabled() end

---@param enabled boolean
function cc.Node:setCascadeColorEnabled(enabled) end

---@return boolean
function cc.Node:isOpacityModifyRGB() end

---@param opacityModifyRGB boolean
function cc.Node:setOpacityModifyRGB(opacityModifyRGB) end

---@return cc.GLProgramState
function cc.Node:getGLProgramState() end

---@param glProgramState cc.GLProgramState|nil
function cc.Node:setGLProgramState(glProgramState) end

---@return cc.GLProgram|table
function cc.Node:getGLProgram() end

---@param glProgram cc.GLProgram|nil
function cc.Node:setGLProgram(glProgram) end

---@return cc.Scheduler
function cc.Node:getScheduler() end

---@param scheduler cc.Scheduler|nil
function cc.Node:setScheduler(scheduler) end

---@return cc.ActionManager
function cc.Node:getActionManager() end

---@param actionManager cc.ActionManager|nil
function cc.Node:setActionManager(actionManager) end

---@param action cc.Action
---@return cc.Action|table
function cc.Node:runAction(action) end

function cc.Node:stopAllActions() end

---@param action cc.Action
function cc.Node:stopAction(action) end

---@param tag number
function cc.Node:stopActionByTag(tag) end

---@param tag number
---@return cc.Action|table
function cc.Node:getActionByTag(tag) end

---@return number
function cc.Node:getNumberOfRunningActions() end

---@return cc.EventDispatcher
function cc.Node:getEventDispatcher() end

---@param dispatcher cc.EventDispatcher|nil
function cc.Node:setEventDispatcher(dispatcher) end

---@param name string|number
---@return cc.Component|table
function cc.Node:getComponent(name) end

---@param component cc.Component
---@return boolean
function cc.Node:addComponent(component) end

---@param name string|number
---@return boolean
function cc.Node:removeComponent(name) end

function cc.Node:removeAllComponents() end

---@return cc.PhysicsBody
function cc.Node:getPhysicsBody() end

---@param body cc.PhysicsBody|nil
function cc.Node:setPhysicsBody(body) end

---@param delta number
function cc.Node:update(delta) end

---also stops updates of the class itself: armatures and particles freeze
function cc.Node:unscheduleUpdate() end

---@param function_ function
---@param priority number
function cc.Node:scheduleUpdateWithPriorityLua(function_, priority) end

---@param handler function
function cc.Node:registerScriptHandler(handler) end

function cc.Node:unregisterScriptHandler() end

---The root of a node tree, as large as the window. The Director runs one scene at a time.
---@class cc.Scene: cc.Node
cc.Scene = {}

---@return cc.Scene
function cc.Scene:create() end

---@return cc.Scene
function cc.Scene:createWithPhysics() end

---@return cc.PhysicsWorld
function cc.Scene:getPhysicsWorld() end

---A named piece of behaviour that is attached to a node.
---@class cc.Component: cc.Ref
cc.Component = {}

---@return cc.Component
function cc.Component:create() end

---@return boolean
function cc.Component:init() end

---@return string
function cc.Component:getName() end

---@param name string|number
function cc.Component:setName(name) end

---only stored: disabled components are updated, too
---@return boolean
function cc.Component:isEnabled() end

---only stored: disabled components are updated, too
---@param enabled boolean
function cc.Component:setEnabled(enabled) end

---@return cc.Node|table
function cc.Component:getOwner() end

---@param delta number
function cc.Component:update(delta) end

---@param owner cc.Node|nil
function cc.Component:setOwner(owner) end

---Base class of nodes that show tiles of a texture, such as the digits of a score. All tiles have the same size.
---@class cc.AtlasNode: cc.Node
cc.AtlasNode = {}

---@param tile string|number
---@param tileWidth number
---@param tileHeight number
---@param itemsToRender number
---@return cc.AtlasNode
function cc.AtlasNode:create(tile, tileWidth, tileHeight, itemsToRender) end

---derived classes write their tiles
function cc.AtlasNode:updateAtlasValues() end

---@return cc.Texture2D
function cc.AtlasNode:getTexture() end

---@param texture cc.Texture2D|nil
function cc.AtlasNode:setTexture(texture) end

---@return any
function cc.AtlasNode:getTextureAtlas() end

---@param textureAtlas any|nil
function cc.AtlasNode:setTextureAtlas(textureAtlas) end

---@return number
function cc.AtlasNode:getQuadsToDraw() end

---@param quadsToDraw number
function cc.AtlasNode:setQuadsToDraw(quadsToDraw) end

---@param source number
---@param destination number
function cc.AtlasNode:setBlendFunc(source, destination) end

---Gives a background depth. Each child follows the movement of this node at a ratio of its own.
---@class cc.ParallaxNode: cc.Node
cc.ParallaxNode = {}

---@return cc.ParallaxNode
function cc.ParallaxNode:create() end

---`cleanup` as in removeFromParent
---@param cleanup boolean
function cc.ParallaxNode:removeAllChildrenWithCleanup(cleanup) end

---@param child cc.Node
---@param localZOrder number
---@param parallaxRatio {x: number, y: number}
---@param positionOffset {x: number, y: number}
function cc.ParallaxNode:addChild(child, localZOrder, parallaxRatio, positionOffset) end

---has no effect
---@param ... any
function cc.ParallaxNode:setParallaxArray(...) end

---@class tolua
tolua = {}

---Returns the same object, because Lua already knows its class. Returns nil for a destroyed object, which scripts use as a test.
---@param object any
---@param name string|number
---@return any
function tolua.cast(object, name) end

---@param arg1 any
---@return string
function tolua.type(arg1) end

---@param arg1 any
---@return table
function tolua.getpeer(arg1) end

---@param arg1 any|nil
---@param arg2 table
function tolua.setpeer(arg1, arg2) end

---@param arg1 table
---@param arg2 any
function tolua.inherit(arg1, arg2) end

---@param arg1 any
---@return boolean
function tolua.takeownership(arg1) end

---@param arg1 any
---@return boolean
function tolua.releaseownership(arg1) end

---The functions of OpenGL ES 2, with the same arguments as in C: `gl.lineWidth` is `glLineWidth`.
---@class gl
gl = {}

---@param arg1 number
function gl.activeTexture(arg1) end

---@param arg1 number
---@param arg2 number
function gl._bindTexture(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.blendColor(arg1, arg2, arg3, arg4) end

---@param arg1 number
function gl.blendEquation(arg1) end

---@param arg1 number
---@param arg2 number
function gl.blendEquationSeparate(arg1, arg2) end

---@param arg1 number
---@param arg2 number
function gl.blendFunc(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.blendFuncSeparate(arg1, arg2, arg3, arg4) end

---@param arg1 number
function gl.clear(arg1) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.clearColor(arg1, arg2, arg3, arg4) end

---@param arg1 number
function gl.clearDepthf(arg1) end

---@param arg1 number
function gl.clearStencil(arg1) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.colorMask(arg1, arg2, arg3, arg4) end

---@param arg1 number
function gl.cullFace(arg1) end

---@param arg1 number
function gl.depthFunc(arg1) end

---@param arg1 number
function gl.depthMask(arg1) end

---@param arg1 number
---@param arg2 number
function gl.depthRangef(arg1, arg2) end

---@param arg1 number
function gl.disable(arg1) end

---@param arg1 number
function gl.enable(arg1) end

function gl.finish() end

function gl.flush() end

---@param arg1 number
function gl.frontFace(arg1) end

---@return number
function gl.getError() end

---@param arg1 number
---@param arg2 number
function gl.hint(arg1, arg2) end

---@param arg1 number
function gl.lineWidth(arg1) end

---@param arg1 number
---@param arg2 number
function gl.pixelStorei(arg1, arg2) end

---@param arg1 number
---@param arg2 number
function gl.polygonOffset(arg1, arg2) end

---@param arg1 number
---@param arg2 number
function gl.sampleCoverage(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.scissor(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.stencilFunc(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.stencilFuncSeparate(arg1, arg2, arg3, arg4) end

---@param arg1 number
function gl.stencilMask(arg1) end

---@param arg1 number
---@param arg2 number
function gl.stencilMaskSeparate(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.stencilOp(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.stencilOpSeparate(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.viewport(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@return boolean
function gl.isEnabled(arg1) end

---@return string[]
function gl.getSupportedExtensions() end

---@param arg1 number
---@param arg2 number
function gl._attachShader(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 string|number
function gl._bindAttribLocation(arg1, arg2, arg3) end

---@param arg1 number
function gl._compileShader(arg1) end

---@return number
function gl._createProgram() end

---@param arg1 number
---@return number
function gl._createShader(arg1) end

---@param arg1 number
function gl._deleteProgram(arg1) end

---@param arg1 number
function gl._deleteShader(arg1) end

---@param arg1 number
---@param arg2 number
function gl.detachShader(arg1, arg2) end

---@param arg1 number
---@param arg2 string|number
---@return number
function gl._getAttribLocation(arg1, arg2) end

---@param arg1 number
---@param arg2 string|number
---@return number
function gl._getUniformLocation(arg1, arg2) end

---@param arg1 number
function gl._linkProgram(arg1) end

function gl.releaseShaderCompiler() end

---@param arg1 number
function gl._useProgram(arg1) end

---@param arg1 number
function gl._validateProgram(arg1) end

---@param arg1 number
---@param arg2 string|number
function gl._shaderSource(arg1, arg2) end

---@param arg1 number
---@return boolean
function gl.isProgram(arg1) end

---@param arg1 number
---@return boolean
function gl.isShader(arg1) end

---@param arg1 number
---@param arg2 number
---@return number
function gl._getProgramParameter(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@return number
function gl._getShaderParameter(arg1, arg2) end

---@param arg1 number
---@return string
function gl._getProgramInfoLog(arg1) end

---@param arg1 number
---@return string
function gl._getShaderInfoLog(arg1) end

---@param arg1 number
---@return string
function gl._getShaderSource(arg1) end

---@param arg1 number
---@return number[]
function gl._getAttachedShaders(arg1) end

---@param arg1 number
---@param arg2 number
---@return table
function gl._getActiveAttrib(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@return table
function gl._getActiveUniform(arg1, arg2) end

---@param arg1 number
---@param arg2 number
function gl.uniform1f(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.uniform2f(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.uniform3f(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
function gl.uniform4f(arg1, arg2, arg3, arg4, arg5) end

---@param arg1 number
---@param arg2 number
function gl.uniform1i(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.uniform2i(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.uniform3i(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
function gl.uniform4i(arg1, arg2, arg3, arg4, arg5) end

---@param arg1 number
---@param arg2 number
---@return number[]
function gl._getUniform(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform1fv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform2fv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform3fv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform4fv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform1iv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform2iv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform3iv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniform4iv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniformMatrix2fv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.uniformMatrix3fv(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 boolean
---@param arg3 number
---@param arg4 table
function gl.uniformMatrix4fv(arg1, arg2, arg3, arg4) end

---@param arg1 number
function gl.enableVertexAttribArray(arg1) end

---@param arg1 number
function gl.disableVertexAttribArray(arg1) end

---@param arg1 number
---@param arg2 number
function gl.vertexAttrib1f(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.vertexAttrib2f(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.vertexAttrib3f(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
function gl.vertexAttrib4f(arg1, arg2, arg3, arg4, arg5) end

---@param arg1 number
---@param arg2 number
---@param arg3 table
function gl.vertexAttrib1fv(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 table
function gl.vertexAttrib2fv(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 table
function gl.vertexAttrib3fv(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 table
function gl.vertexAttrib4fv(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 boolean
---@param arg5 number
---@param arg6 number
function gl.vertexAttribPointer(arg1, arg2, arg3, arg4, arg5, arg6) end

---@param arg1 number
function gl.glEnableVertexAttribs(arg1) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.drawArrays(arg1, arg2, arg3) end

---@param mode number
---@param count number
---@param type number
---@param size number
---@param indices? table
function gl.drawElements(mode, count, type, size, indices) end

---@param arg1 number
---@param arg2 number
function gl._bindBuffer(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 table
---@param arg4 number
function gl.bufferData(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 table
function gl.bufferSubData(arg1, arg2, arg3, arg4) end

---@return number
function gl._createBuffer() end

---@param arg1 number
function gl._deleteBuffer(arg1) end

---@param arg1 number
---@return boolean
function gl.isBuffer(arg1) end

---@param arg1 number
---@param arg2 number
function gl._bindFramebuffer(arg1, arg2) end

---@param arg1 number
---@param arg2 number
function gl._bindRenderbuffer(arg1, arg2) end

---@param arg1 number
---@return number
function gl.checkFramebufferStatus(arg1) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.framebufferRenderbuffer(arg1, arg2, arg3, arg4) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
function gl.framebufferTexture2D(arg1, arg2, arg3, arg4, arg5) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
function gl.renderbufferStorage(arg1, arg2, arg3, arg4) end

---@param mediaType number
---@return number
function gl._createFramebuffer(mediaType) end

---@param mediaType number
---@return number
function gl._createRenderbuffer(mediaType) end

---@param arg1 number
function gl._deleteFramebuffer(arg1) end

---@param arg1 number
function gl._deleteRenderbuffer(arg1) end

---@param arg1 number
---@return boolean
function gl.isFramebuffer(arg1) end

---@param arg1 number
---@return boolean
function gl.isRenderbuffer(arg1) end

---@return number
function gl._createTexture() end

---@param arg1 number
function gl._deleteTexture(arg1) end

---@param arg1 number
---@return boolean
function gl.isTexture(arg1) end

---@param arg1 number
function gl.generateMipmap(arg1) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
---@param arg6 number
---@param arg7 number
---@param arg8 number
function gl.copyTexImage2D(arg1, arg2, arg3, arg4, arg5, arg6, arg7, arg8) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
---@param arg6 number
---@param arg7 number
---@param arg8 number
function gl.copyTexSubImage2D(arg1, arg2, arg3, arg4, arg5, arg6, arg7, arg8) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.texParameterf(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
function gl.texParameteri(arg1, arg2, arg3) end

---@param arg1 number
---@param arg2 number
---@return number
function gl.getTexParameter(arg1, arg2) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
---@param arg6 number
---@param arg7 number
---@param arg8 number
---@param arg9 number
---@param arg10 table
function gl._texImage2D(arg1, arg2, arg3, arg4, arg5, arg6, arg7, arg8, arg9, arg10) end

---Returns the written bytes. They are zeros if there is no table.
---@param target number
---@param level number
---@param x number
---@param y number
---@param width number
---@param height number
---@param format number
---@param type number
---@param size number
---@param values? table
---@return number[]
function gl._texSubImage2D(target, level, x, y, width, height, format, type, size, values) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
---@param arg6 number
---@param arg7 number
---@param arg8 number
---@param arg9 table
function gl.compressedTexImage2D(arg1, arg2, arg3, arg4, arg5, arg6, arg7, arg8, arg9) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
---@param arg6 number
---@param arg7 number
---@param arg8 number
---@param arg9 number
---@param arg10 table
function gl.compressedTexSubImage2D(arg1, arg2, arg3, arg4, arg5, arg6, arg7, arg8, arg9, arg10) end

---@param arg1 number
---@param arg2 number
---@param arg3 number
---@param arg4 number
---@param arg5 number
---@param arg6 number
---@param arg7 number
---@return number[]
function gl.readPixels(arg1, arg2, arg3, arg4, arg5, arg6, arg7) end

---Creates, moves and ages particles. Only ParticleSystemQuad draws them. While the system is invisible, its time stands still. Distances are in points, times in seconds, angles in degrees. A function whose name ends in `Var` sets by how much a setting varies: with a life of 3 and a variance of 1, particles live from 2 to 4 seconds.
---@class cc.ParticleSystem: cc.Node
cc.ParticleSystem = {}

---@param plistFile string|number
---@return cc.ParticleSystem
function cc.ParticleSystem:create(plistFile) end

---@param numberOfParticles number
---@return cc.ParticleSystem
function cc.ParticleSystem:createWithTotalParticles(numberOfParticles) end

---@return number
function cc.ParticleSystem:getTotalParticles() end

---the maximum at the same time; restarts the system
---@param totalParticles number
function cc.ParticleSystem:setTotalParticles(totalParticles) end

---@return number
function cc.ParticleSystem:getParticleCount() end

---@return boolean
function cc.ParticleSystem:isFull() end

---false when it is full
---@return boolean
function cc.ParticleSystem:addParticle() end

---@return boolean
function cc.ParticleSystem:isActive() end

---ends the emission; existing particles live on
function cc.ParticleSystem:stopSystem() end

---restarts the emission; existing particles disappear in the next step
function cc.ParticleSystem:resetSystem() end

function cc.ParticleSystem:updateWithNoTime() end

---@return boolean
function cc.ParticleSystem:isAutoRemoveOnFinish() end

---Whether the system removes itself from its parent when the emission has ended and the last particle has died. A system that is stopped before its first particle stays.
---@param autoRemove boolean
function cc.ParticleSystem:setAutoRemoveOnFinish(autoRemove) end

---@return cc.Texture2D
function cc.ParticleSystem:getTexture() end

---@param texture cc.Texture2D|nil
function cc.ParticleSystem:setTexture(texture) end

---@return boolean
function cc.ParticleSystem:isBlendAdditive() end

---@param additive boolean
function cc.ParticleSystem:setBlendAdditive(additive) end

---@return boolean
function cc.ParticleSystem:isOpacityModifyRGB() end

---@param modify boolean
function cc.ParticleSystem:setOpacityModifyRGB(modify) end

---the parent, if it is a ParticleBatchNode; otherwise nil
---@return cc.ParticleBatchNode
function cc.ParticleSystem:getBatchNode() end

---in a batch, the maximum number of particles in the systems before this one
---@return number
function cc.ParticleSystem:getAtlasIndex() end

---returned by getAtlasIndex outside of a batch
---@param atlasIndex number
function cc.ParticleSystem:setAtlasIndex(atlasIndex) end

---simulates one step
---@param delta number
---@param visible? boolean
function cc.ParticleSystem:_realUpdate(delta, visible) end

---@param source number
---@param destination number
function cc.ParticleSystem:setBlendFunc(source, destination) end

---has no effect
---@param ... any
function cc.ParticleSystem:initParticle(...) end

---has no effect
---@param ... any
function cc.ParticleSystem:updateQuadWithParticle(...) end

---has no effect
function cc.ParticleSystem:postStep() end

---has no effect
---@param ... any
function cc.ParticleSystem:setBatchNode(...) end

---particles fly under forces, or circle around the emitter
---@return number # 0 gravity, 1 radius
function cc.ParticleSystem:getEmitterMode() end

---particles fly under forces, or circle around the emitter
---@param emitterMode number # 0 gravity, 1 radius
function cc.ParticleSystem:setEmitterMode(emitterMode) end

---they stay in the scene or the parent, or move with the emitter
---@return number # 0 free, 1 relative, 2 grouped
function cc.ParticleSystem:getPositionType() end

---they stay in the scene or the parent, or move with the emitter
---@param positionType number # 0 free, 1 relative, 2 grouped
function cc.ParticleSystem:setPositionType(positionType) end

---of the emission; -1 for an endless one
---@return number
function cc.ParticleSystem:getDuration() end

---of the emission; -1 for an endless one
---@param duration number
function cc.ParticleSystem:setDuration(duration) end

---particles per second
---@return number
function cc.ParticleSystem:getEmissionRate() end

---particles per second
---@param emissionRate number
function cc.ParticleSystem:setEmissionRate(emissionRate) end

---of each particle
---@return number
function cc.ParticleSystem:getLife() end

---of each particle
---@param life number
function cc.ParticleSystem:setLife(life) end

---@return number
function cc.ParticleSystem:getLifeVar() end

---@param lifeVar number
function cc.ParticleSystem:setLifeVar(lifeVar) end

---of new particles, relative to the emitter
---@return {x: number, y: number}
function cc.ParticleSystem:getSourcePosition() end

---of new particles, relative to the emitter
---@param sourcePosition {x: number, y: number}
function cc.ParticleSystem:setSourcePosition(sourcePosition) end

---variance of the source position
---@return {x: number, y: number}
function cc.ParticleSystem:getPosVar() end

---variance of the source position
---@param posVar {x: number, y: number}
function cc.ParticleSystem:setPosVar(posVar) end

---direction of new particles: 0 is right, 90 is up; in radius mode, 0 is left, 90 is down
---@return number
function cc.ParticleSystem:getAngle() end

---direction of new particles: 0 is right, 90 is up; in radius mode, 0 is left, 90 is down
---@param angle number
function cc.ParticleSystem:setAngle(angle) end

---@return number
function cc.ParticleSystem:getAngleVar() end

---@param angleVar number
function cc.ParticleSystem:setAngleVar(angleVar) end

---width of a new particle
---@return number
function cc.ParticleSystem:getStartSize() end

---width of a new particle
---@param startSize number
function cc.ParticleSystem:setStartSize(startSize) end

---@return number
function cc.ParticleSystem:getStartSizeVar() end

---@param startSizeVar number
function cc.ParticleSystem:setStartSizeVar(startSizeVar) end

---width at the end of the life; -1 for the same as at the start
---@return number
function cc.ParticleSystem:getEndSize() end

---width at the end of the life; -1 for the same as at the start
---@param endSize number
function cc.ParticleSystem:setEndSize(endSize) end

---@return number
function cc.ParticleSystem:getEndSizeVar() end

---@param endSizeVar number
function cc.ParticleSystem:setEndSizeVar(endSizeVar) end

---height divided by width
---@return number
function cc.ParticleSystem:getStartStretchY() end

---height divided by width
---@param startStretchY number
function cc.ParticleSystem:setStartStretchY(startStretchY) end

---@return number
function cc.ParticleSystem:getStartStretchYVar() end

---@param startStretchYVar number
function cc.ParticleSystem:setStartStretchYVar(startStretchYVar) end

---height divided by width
---@return number
function cc.ParticleSystem:getEndStretchY() end

---height divided by width
---@param endStretchY number
function cc.ParticleSystem:setEndStretchY(endStretchY) end

---@return number
function cc.ParticleSystem:getEndStretchYVar() end

---@param endStretchYVar number
function cc.ParticleSystem:setEndStretchYVar(endStretchYVar) end

---rotation of the picture, clockwise
---@return number
function cc.ParticleSystem:getStartSpin() end

---rotation of the picture, clockwise
---@param startSpin number
function cc.ParticleSystem:setStartSpin(startSpin) end

---@return number
function cc.ParticleSystem:getStartSpinVar() end

---@param startSpinVar number
function cc.ParticleSystem:setStartSpinVar(startSpinVar) end

---rotation of the picture, clockwise
---@return number
function cc.ParticleSystem:getEndSpin() end

---rotation of the picture, clockwise
---@param endSpin number
function cc.ParticleSystem:setEndSpin(endSpin) end

---@return number
function cc.ParticleSystem:getEndSpinVar() end

---@param endSpinVar number
function cc.ParticleSystem:setEndSpinVar(endSpinVar) end

---added to the spin at the start and at the end
---@return number
function cc.ParticleSystem:getOffsetSpin() end

---added to the spin at the start and at the end
---@param offsetSpin number
function cc.ParticleSystem:setOffsetSpin(offsetSpin) end

---@return number
function cc.ParticleSystem:getOffsetSpinVar() end

---@param offsetSpinVar number
function cc.ParticleSystem:setOffsetSpinVar(offsetSpinVar) end

---of a new particle
---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getStartColor() end

---of a new particle
---@param startColor {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setStartColor(startColor) end

---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getStartColorVar() end

---@param startColorVar {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setStartColorVar(startColorVar) end

---whether midColor1 to 3 are used
---@return boolean
function cc.ParticleSystem:getUseMidColor1() end

---whether midColor1 to 3 are used
---@param useMidColor1 boolean
function cc.ParticleSystem:setUseMidColor1(useMidColor1) end

---whether midColor1 to 3 are used
---@return boolean
function cc.ParticleSystem:getUseMidColor2() end

---whether midColor1 to 3 are used
---@param useMidColor2 boolean
function cc.ParticleSystem:setUseMidColor2(useMidColor2) end

---whether midColor1 to 3 are used
---@return boolean
function cc.ParticleSystem:getUseMidColor3() end

---whether midColor1 to 3 are used
---@param useMidColor3 boolean
function cc.ParticleSystem:setUseMidColor3(useMidColor3) end

---part of the life after which particles have midColor1, from 0 to 1
---@return number
function cc.ParticleSystem:getMidColorPercent1() end

---part of the life after which particles have midColor1, from 0 to 1
---@param midColorPercent1 number
function cc.ParticleSystem:setMidColorPercent1(midColorPercent1) end

---part of the life after which particles have midColor2, from 0 to 1
---@return number
function cc.ParticleSystem:getMidColorPercent2() end

---part of the life after which particles have midColor2, from 0 to 1
---@param midColorPercent2 number
function cc.ParticleSystem:setMidColorPercent2(midColorPercent2) end

---part of the life after which particles have midColor3, from 0 to 1
---@return number
function cc.ParticleSystem:getMidColorPercent3() end

---part of the life after which particles have midColor3, from 0 to 1
---@param midColorPercent3 number
function cc.ParticleSystem:setMidColorPercent3(midColorPercent3) end

---between startColor and endColor
---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getMidColor1() end

---between startColor and endColor
---@param midColor1 {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setMidColor1(midColor1) end

---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getMidColor1Var() end

---@param midColor1Var {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setMidColor1Var(midColor1Var) end

---between startColor and endColor
---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getMidColor2() end

---between startColor and endColor
---@param midColor2 {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setMidColor2(midColor2) end

---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getMidColor2Var() end

---@param midColor2Var {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setMidColor2Var(midColor2Var) end

---between startColor and endColor
---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getMidColor3() end

---between startColor and endColor
---@param midColor3 {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setMidColor3(midColor3) end

---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getMidColor3Var() end

---@param midColor3Var {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setMidColor3Var(midColor3Var) end

---at the end of the life
---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getEndColor() end

---at the end of the life
---@param endColor {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setEndColor(endColor) end

---@return {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:getEndColorVar() end

---@param endColorVar {r: number, g: number, b: number, a: number}
function cc.ParticleSystem:setEndColorVar(endColorVar) end

---of a horizontal oscillation
---@return number
function cc.ParticleSystem:getAmplitudeX() end

---of a horizontal oscillation
---@param amplitudeX number
function cc.ParticleSystem:setAmplitudeX(amplitudeX) end

---@return number
function cc.ParticleSystem:getAmplitudeXVar() end

---@param amplitudeXVar number
function cc.ParticleSystem:setAmplitudeXVar(amplitudeXVar) end

---of a horizontal oscillation
---@return number
function cc.ParticleSystem:getPeriodX() end

---of a horizontal oscillation
---@param periodX number
function cc.ParticleSystem:setPeriodX(periodX) end

---@return number
function cc.ParticleSystem:getPeriodXVar() end

---@param periodXVar number
function cc.ParticleSystem:setPeriodXVar(periodXVar) end

---of a second horizontal oscillation
---@return number
function cc.ParticleSystem:getAmplitudeXEx() end

---of a second horizontal oscillation
---@param amplitudeXEx number
function cc.ParticleSystem:setAmplitudeXEx(amplitudeXEx) end

---@return number
function cc.ParticleSystem:getAmplitudeXExVar() end

---@param amplitudeXExVar number
function cc.ParticleSystem:setAmplitudeXExVar(amplitudeXExVar) end

---of a second horizontal oscillation
---@return number
function cc.ParticleSystem:getPeriodXEx() end

---of a second horizontal oscillation
---@param periodXEx number
function cc.ParticleSystem:setPeriodXEx(periodXEx) end

---@return number
function cc.ParticleSystem:getPeriodXExVar() end

---@param periodXExVar number
function cc.ParticleSystem:setPeriodXExVar(periodXExVar) end

---of a vertical oscillation
---@return number
function cc.ParticleSystem:getAmplitudeY() end

---of a vertical oscillation
---@param amplitudeY number
function cc.ParticleSystem:setAmplitudeY(amplitudeY) end

---@return number
function cc.ParticleSystem:getAmplitudeYVar() end

---@param amplitudeYVar number
function cc.ParticleSystem:setAmplitudeYVar(amplitudeYVar) end

---of a vertical oscillation
---@return number
function cc.ParticleSystem:getPeriodY() end

---of a vertical oscillation
---@param periodY number
function cc.ParticleSystem:setPeriodY(periodY) end

---@return number
function cc.ParticleSystem:getPeriodYVar() end

---@param periodYVar number
function cc.ParticleSystem:setPeriodYVar(periodYVar) end

---of a second vertical oscillation
---@return number
function cc.ParticleSystem:getAmplitudeYEx() end

---of a second vertical oscillation
---@param amplitudeYEx number
function cc.ParticleSystem:setAmplitudeYEx(amplitudeYEx) end

---@return number
function cc.ParticleSystem:getAmplitudeYExVar() end

---@param amplitudeYExVar number
function cc.ParticleSystem:setAmplitudeYExVar(amplitudeYExVar) end

---of a second vertical oscillation
---@return number
function cc.ParticleSystem:getPeriodYEx() end

---of a second vertical oscillation
---@param periodYEx number
function cc.ParticleSystem:setPeriodYEx(periodYEx) end

---@return number
function cc.ParticleSystem:getPeriodYExVar() end

---@param periodYExVar number
function cc.ParticleSystem:setPeriodYExVar(periodYExVar) end

---in gravity mode: acceleration of all particles
---@return {x: number, y: number}
function cc.ParticleSystem:getGravity() end

---in gravity mode: acceleration of all particles
---@param gravity {x: number, y: number}
function cc.ParticleSystem:setGravity(gravity) end

---in gravity mode: speed of new particles
---@return number
function cc.ParticleSystem:getSpeed() end

---in gravity mode: speed of new particles
---@param speed number
function cc.ParticleSystem:setSpeed(speed) end

---@return number
function cc.ParticleSystem:getSpeedVar() end

---@param speedVar number
function cc.ParticleSystem:setSpeedVar(speedVar) end

---in gravity mode: acceleration away from the emitter
---@return number
function cc.ParticleSystem:getRadialAccel() end

---in gravity mode: acceleration away from the emitter
---@param radialAccel number
function cc.ParticleSystem:setRadialAccel(radialAccel) end

---@return number
function cc.ParticleSystem:getRadialAccelVar() end

---@param radialAccelVar number
function cc.ParticleSystem:setRadialAccelVar(radialAccelVar) end

---in gravity mode: acceleration around the emitter, counter-clockwise
---@return number
function cc.ParticleSystem:getTangentialAccel() end

---in gravity mode: acceleration around the emitter, counter-clockwise
---@param tangentialAccel number
function cc.ParticleSystem:setTangentialAccel(tangentialAccel) end

---@return number
function cc.ParticleSystem:getTangentialAccelVar() end

---@param tangentialAccelVar number
function cc.ParticleSystem:setTangentialAccelVar(tangentialAccelVar) end

---in gravity mode: new particles are rotated to their direction of flight
---@return boolean
function cc.ParticleSystem:getRotationIsDir() end

---in gravity mode: new particles are rotated to their direction of flight
---@param rotationIsDir boolean
function cc.ParticleSystem:setRotationIsDir(rotationIsDir) end

---in radius mode: distance of new particles from the emitter
---@return number
function cc.ParticleSystem:getStartRadius() end

---in radius mode: distance of new particles from the emitter
---@param startRadius number
function cc.ParticleSystem:setStartRadius(startRadius) end

---@return number
function cc.ParticleSystem:getStartRadiusVar() end

---@param startRadiusVar number
function cc.ParticleSystem:setStartRadiusVar(startRadiusVar) end

---in radius mode: distance at the end of the life; -1 for the same as at the start
---@return number
function cc.ParticleSystem:getEndRadius() end

---in radius mode: distance at the end of the life; -1 for the same as at the start
---@param endRadius number
function cc.ParticleSystem:setEndRadius(endRadius) end

---@return number
function cc.ParticleSystem:getEndRadiusVar() end

---@param endRadiusVar number
function cc.ParticleSystem:setEndRadiusVar(endRadiusVar) end

---in radius mode: angle by which particles circle in a second, counter-clockwise
---@return number
function cc.ParticleSystem:getRotatePerSecond() end

---in radius mode: angle by which particles circle in a second, counter-clockwise
---@param rotatePerSecond number
function cc.ParticleSystem:setRotatePerSecond(rotatePerSecond) end

---@return number
function cc.ParticleSystem:getRotatePerSecondVar() end

---@param rotatePerSecondVar number
function cc.ParticleSystem:setRotatePerSecondVar(rotatePerSecondVar) end

---simulated before the first frame
---@return number
function cc.ParticleSystem:getAccumulateTime() end

---simulated before the first frame
---@param accumulateTime number
function cc.ParticleSystem:setAccumulateTime(accumulateTime) end

---length of the steps of this simulation
---@return number
function cc.ParticleSystem:getAccumulateDelta() end

---length of the steps of this simulation
---@param accumulateDelta number
function cc.ParticleSystem:setAccumulateDelta(accumulateDelta) end

---the engine only stores this value, for scripts
---@return boolean
function cc.ParticleSystem:getPlayFullEffect() end

---the engine only stores this value, for scripts
---@param playFullEffect boolean
function cc.ParticleSystem:setPlayFullEffect(playFullEffect) end

---A particle system that shows its particles as squares with a texture.
---@class cc.ParticleSystemQuad: cc.ParticleSystem
cc.ParticleSystemQuad = {}

---@param numberOfParticles number
---@return cc.ParticleSystemQuad
function cc.ParticleSystemQuad:createWithTotalParticles(numberOfParticles) end

---nil has no effect
---@param spriteFrame cc.SpriteFrame|nil
function cc.ParticleSystemQuad:setDisplayFrame(spriteFrame) end

---@param texture cc.Texture2D|nil
---@param rect {x: number, y: number, width: number, height: number}
function cc.ParticleSystemQuad:setTextureWithRect(texture, rect) end

---needs a texture to be visible
---@return cc.ParticleSystemQuad
function cc.ParticleSystemQuad:create() end

---@param plistFile string|number
---@return cc.ParticleSystemQuad
function cc.ParticleSystemQuad:create(plistFile) end

---with the keys of a particle file
---@param dictionary table
---@return cc.ParticleSystemQuad
function cc.ParticleSystemQuad:create(dictionary) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleFire: cc.ParticleSystemQuad
cc.ParticleFire = {}

---@return cc.ParticleFire
function cc.ParticleFire:create() end

---@param numberOfParticles number
---@return cc.ParticleFire
function cc.ParticleFire:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleFireworks: cc.ParticleSystemQuad
cc.ParticleFireworks = {}

---@return cc.ParticleFireworks
function cc.ParticleFireworks:create() end

---@param numberOfParticles number
---@return cc.ParticleFireworks
function cc.ParticleFireworks:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleSun: cc.ParticleSystemQuad
cc.ParticleSun = {}

---@return cc.ParticleSun
function cc.ParticleSun:create() end

---@param numberOfParticles number
---@return cc.ParticleSun
function cc.ParticleSun:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleGalaxy: cc.ParticleSystemQuad
cc.ParticleGalaxy = {}

---@return cc.ParticleGalaxy
function cc.ParticleGalaxy:create() end

---@param numberOfParticles number
---@return cc.ParticleGalaxy
function cc.ParticleGalaxy:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleFlower: cc.ParticleSystemQuad
cc.ParticleFlower = {}

---@return cc.ParticleFlower
function cc.ParticleFlower:create() end

---@param numberOfParticles number
---@return cc.ParticleFlower
function cc.ParticleFlower:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleMeteor: cc.ParticleSystemQuad
cc.ParticleMeteor = {}

---@return cc.ParticleMeteor
function cc.ParticleMeteor:create() end

---@param numberOfParticles number
---@return cc.ParticleMeteor
function cc.ParticleMeteor:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleSpiral: cc.ParticleSystemQuad
cc.ParticleSpiral = {}

---@return cc.ParticleSpiral
function cc.ParticleSpiral:create() end

---@param numberOfParticles number
---@return cc.ParticleSpiral
function cc.ParticleSpiral:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleExplosion: cc.ParticleSystemQuad
cc.ParticleExplosion = {}

---@return cc.ParticleExplosion
function cc.ParticleExplosion:create() end

---@param numberOfParticles number
---@return cc.ParticleExplosion
function cc.ParticleExplosion:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleSmoke: cc.ParticleSystemQuad
cc.ParticleSmoke = {}

---@return cc.ParticleSmoke
function cc.ParticleSmoke:create() end

---@param numberOfParticles number
---@return cc.ParticleSmoke
function cc.ParticleSmoke:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleSnow: cc.ParticleSystemQuad
cc.ParticleSnow = {}

---@return cc.ParticleSnow
function cc.ParticleSnow:create() end

---@param numberOfParticles number
---@return cc.ParticleSnow
function cc.ParticleSnow:createWithTotalParticles(numberOfParticles) end

---A ready-made effect of soft dots, at a suitable position in the window.
---@class cc.ParticleRain: cc.ParticleSystemQuad
cc.ParticleRain = {}

---@return cc.ParticleRain
function cc.ParticleRain:create() end

---@param numberOfParticles number
---@return cc.ParticleRain
function cc.ParticleRain:createWithTotalParticles(numberOfParticles) end

---Draws its particle systems together, with its own texture and blend function. The systems keep their positions, but their scale and rotation have no effect.
---@class cc.ParticleBatchNode: cc.Node
cc.ParticleBatchNode = {}

---@return cc.Texture2D
function cc.ParticleBatchNode:getTexture() end

---@param texture cc.Texture2D|nil
function cc.ParticleBatchNode:setTexture(texture) end

---@param index number
---@param cleanup boolean
function cc.ParticleBatchNode:removeChildAtIndex(index, cleanup) end

---`cleanup` as in removeFromParent
---@param cleanup boolean
function cc.ParticleBatchNode:removeAllChildrenWithCleanup(cleanup) end

---@param source number
---@param destination number
function cc.ParticleBatchNode:setBlendFunc(source, destination) end

---@param fileImage string|number
---@param capacity? number
---@return cc.ParticleBatchNode
function cc.ParticleBatchNode:create(fileImage, capacity) end

---@param texture cc.Texture2D
---@param capacity? number
---@return cc.ParticleBatchNode
function cc.ParticleBatchNode:createWithTexture(texture, capacity) end

---@return any
function cc.ParticleBatchNode:getTextureAtlas() end

---has no effect
---@param ... any
function cc.ParticleBatchNode:setTextureAtlas(...) end

---has no effect
---@param ... any
function cc.ParticleBatchNode:insertChild(...) end

---has no effect
---@param ... any
function cc.ParticleBatchNode:disableParticle(...) end

---The bodies and joints of a scene. It moves them in each update of the scene, sends contact events, and finds shapes by their position. Contact listeners and the callbacks of queries can change it: changes take effect when the step or the query has ended. The world advances in steps of about 1/240 s, so a frame has several of them. Contact functions are called once per frame for each contact, and the values that they set apply to the whole frame.
---@class cc.PhysicsWorld
cc.PhysicsWorld = {}
cc.PhysicsWorld.DEBUGDRAW_ALL = 7
cc.PhysicsWorld.DEBUGDRAW_CONTACT = 4
cc.PhysicsWorld.DEBUGDRAW_JOINT = 2
cc.PhysicsWorld.DEBUGDRAW_NONE = 0
cc.PhysicsWorld.DEBUGDRAW_SHAPE = 1

---@return {x: number, y: number}
function cc.PhysicsWorld:getGravity() end

---@param gravity {x: number, y: number}
function cc.PhysicsWorld:setGravity(gravity) end

---@return number
function cc.PhysicsWorld:getSpeed() end

---Sets a factor for the time by which the world advances in a frame. 0 pauses the world. To advance by 1/60 s in each frame, set it to 1 / (60 * seconds), where `seconds` is the duration of the frame.
---@param speed number
function cc.PhysicsWorld:setSpeed(speed) end

---@return number
function cc.PhysicsWorld:getUpdateRate() end

---the world advances once in this number of frames
---@param rate number
function cc.PhysicsWorld:setUpdateRate(rate) end

---@return number
function cc.PhysicsWorld:getDebugDrawMask() end

---cc.PhysicsWorld.DEBUGDRAW_ALL shows all shapes and joints
---@param mask number
function cc.PhysicsWorld:setDebugDrawMask(mask) end

---@return cc.PhysicsBody[]
function cc.PhysicsWorld:getAllBodies() end

---@param tag number
---@return cc.PhysicsBody
function cc.PhysicsWorld:getBody(tag) end

---@param point {x: number, y: number}
---@return cc.PhysicsShape|table
function cc.PhysicsWorld:getShape(point) end

---@param point {x: number, y: number}
---@return (cc.PhysicsShape|table)[]
function cc.PhysicsWorld:getShapes(point) end

function cc.PhysicsWorld:removeAllBodies() end

---@param joint cc.PhysicsJoint
function cc.PhysicsWorld:addJoint(joint) end

---@param tag number
function cc.PhysicsWorld:removeBody(tag) end

---also destroys the joints of the body
---@param body cc.PhysicsBody
function cc.PhysicsWorld:removeBody(body) end

---@param joint cc.PhysicsJoint
---@param destroy? boolean
function cc.PhysicsWorld:removeJoint(joint, destroy) end

---@param destroy? boolean
function cc.PhysicsWorld:removeAllJoints(destroy) end

---@return cc.Scene|table
function cc.PhysicsWorld:getScene() end

---@param found function
---@param point {x: number, y: number}
function cc.PhysicsWorld:queryPoint(found, point) end

---@param found function
---@param rect {x: number, y: number, width: number, height: number}
function cc.PhysicsWorld:queryRect(found, rect) end

---Calls a function for each shape on a ray, from the nearest on, until it returns false.
---@param callback function
---@param start {x: number, y: number}
---@param end_ {x: number, y: number}
function cc.PhysicsWorld:rayCast(callback, start, end_) end

---Lets a node fall, collide and hang on joints. The body's position is in the scene's coordinates; its rotation is clockwise, in degrees. In each frame, the body moves its node. When the game moves the node, the node moves the body.
---@class cc.PhysicsBody: cc.Ref
cc.PhysicsBody = {}

---@return (cc.PhysicsShape|table)[]
function cc.PhysicsBody:getShapes() end

---@return cc.PhysicsShape|table
function cc.PhysicsBody:getFirstShape() end

---@param tag number
---@return cc.PhysicsShape|table
function cc.PhysicsBody:getShape(tag) end

---@return (cc.PhysicsJoint|table)[]
function cc.PhysicsBody:getJoints() end

---@return cc.PhysicsWorld
function cc.PhysicsBody:getWorld() end

---@return cc.Node|table
function cc.PhysicsBody:getNode() end

function cc.PhysicsBody:removeFromWorld() end

---replaces the earlier torque
---@param torque number
function cc.PhysicsBody:applyTorque(torque) end

function cc.PhysicsBody:resetForces() end

---@return {x: number, y: number}
function cc.PhysicsBody:getVelocity() end

---@param velocity {x: number, y: number}
function cc.PhysicsBody:setVelocity(velocity) end

---@param point {x: number, y: number}
---@return {x: number, y: number}
function cc.PhysicsBody:getVelocityAtLocalPoint(point) end

---@param point {x: number, y: number}
---@return {x: number, y: number}
function cc.PhysicsBody:getVelocityAtWorldPoint(point) end

---@return number
function cc.PhysicsBody:getAngularVelocity() end

---in radians per second, counter-clockwise
---@param velocity number
function cc.PhysicsBody:setAngularVelocity(velocity) end

---@return number
function cc.PhysicsBody:getVelocityLimit() end

---setVelocity isn't limited
---@param limit number
function cc.PhysicsBody:setVelocityLimit(limit) end

---in radians per second
---@return number
function cc.PhysicsBody:getAngularVelocityLimit() end

---in radians per second
---@param limit number
function cc.PhysicsBody:setAngularVelocityLimit(limit) end

---@return number
function cc.PhysicsBody:getLinearDamping() end

---@param damping number
function cc.PhysicsBody:setLinearDamping(damping) end

---@return number
function cc.PhysicsBody:getAngularDamping() end

---@param damping number
function cc.PhysicsBody:setAngularDamping(damping) end

---@return number
function cc.PhysicsBody:getMass() end

---Doesn't change the moment, so call `setMoment`, too. With PHYSICS_INFINITY, other bodies can't push this one. It also falls through floors, so call `setGravityEnable(false)`.
---@param mass number
function cc.PhysicsBody:setMass(mass) end

---@param mass number
function cc.PhysicsBody:addMass(mass) end

---@return number
function cc.PhysicsBody:getMoment() end

---With PHYSICS_INFINITY, other bodies can't turn this one.
---@param moment number
function cc.PhysicsBody:setMoment(moment) end

---@param moment number
function cc.PhysicsBody:addMoment(moment) end

---@return boolean
function cc.PhysicsBody:isDynamic() end

---static bodies collide with dynamic ones, but only the game moves them
---@param dynamic boolean
function cc.PhysicsBody:setDynamic(dynamic) end

---@return boolean
function cc.PhysicsBody:isEnabled() end

---@param enable boolean
function cc.PhysicsBody:setEnable(enable) end

---@return boolean
function cc.PhysicsBody:isGravityEnabled() end

---@param enable boolean
function cc.PhysicsBody:setGravityEnable(enable) end

---@return boolean
function cc.PhysicsBody:isRotationEnabled() end

---@param enable boolean
function cc.PhysicsBody:setRotationEnable(enable) end

---@return boolean
function cc.PhysicsBody:isResting() end

---a resting body ignores gravity until another body or the game moves it
---@param rest boolean
function cc.PhysicsBody:setResting(rest) end

---@return {x: number, y: number}
function cc.PhysicsBody:getPosition() end

---@return number
function cc.PhysicsBody:getRotation() end

---@return {x: number, y: number}
function cc.PhysicsBody:getPositionOffset() end

---from the node's position to the body's
---@param offset {x: number, y: number}
function cc.PhysicsBody:setPositionOffset(offset) end

---@return number
function cc.PhysicsBody:getRotationOffset() end

---@param degrees number
function cc.PhysicsBody:setRotationOffset(degrees) end

---@param point {x: number, y: number}
---@return {x: number, y: number}
function cc.PhysicsBody:local2World(point) end

---@param point {x: number, y: number}
---@return {x: number, y: number}
function cc.PhysicsBody:world2Local(point) end

---@return number
function cc.PhysicsBody:getGroup() end

---Takes effect at once. Bodies with the same negative group don't collide.
---@param group number
function cc.PhysicsBody:setGroup(group) end

---@return number
function cc.PhysicsBody:getTag() end

---@param tag number
function cc.PhysicsBody:setTag(tag) end

---@return number
function cc.PhysicsBody:getCategoryBitmask() end

---@param bitmask number
function cc.PhysicsBody:setCategoryBitmask(bitmask) end

---@return number
function cc.PhysicsBody:getCollisionBitmask() end

---Takes effect for new contacts, not for bodies that touch already.
---@param bitmask number
function cc.PhysicsBody:setCollisionBitmask(bitmask) end

---@return number
function cc.PhysicsBody:getContactTestBitmask() end

---@param bitmask number
function cc.PhysicsBody:setContactTestBitmask(bitmask) end

---@param mass? number
---@param moment? number
---@return cc.PhysicsBody
function cc.PhysicsBody:create(mass, moment) end

---@param radius number
---@param material? {density: number, restitution: number, friction: number}
---@param offset? {x: number, y: number}
---@return cc.PhysicsBody
function cc.PhysicsBody:createCircle(radius, material, offset) end

---@param size {width: number, height: number}
---@param material? {density: number, restitution: number, friction: number}
---@param offset? {x: number, y: number}
---@return cc.PhysicsBody
function cc.PhysicsBody:createBox(size, material, offset) end

---@param points {x: number, y: number}[]
---@param material? {density: number, restitution: number, friction: number}
---@param offset? {x: number, y: number}
---@return cc.PhysicsBody
function cc.PhysicsBody:createPolygon(points, material, offset) end

---@param a {x: number, y: number}
---@param b {x: number, y: number}
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@return cc.PhysicsBody
function cc.PhysicsBody:createEdgeSegment(a, b, material, border) end

---@param size {width: number, height: number}
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@param offset? {x: number, y: number}
---@return cc.PhysicsBody
function cc.PhysicsBody:createEdgeBox(size, material, border, offset) end

---@param points {x: number, y: number}[]
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@return cc.PhysicsBody
function cc.PhysicsBody:createEdgePolygon(points, material, border) end

---@param points {x: number, y: number}[]
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@return cc.PhysicsBody
function cc.PhysicsBody:createEdgeChain(points, material, border) end

---@param shape cc.PhysicsShape
---@param addMassAndMoment? boolean
---@return cc.PhysicsShape|table
function cc.PhysicsBody:addShape(shape, addMassAndMoment) end

---@param tag number
---@param reduceMassAndMoment? boolean
function cc.PhysicsBody:removeShape(tag, reduceMassAndMoment) end

---@param shape cc.PhysicsShape
---@param reduceMassAndMoment? boolean
function cc.PhysicsBody:removeShape(shape, reduceMassAndMoment) end

---@param reduceMassAndMoment? boolean
function cc.PhysicsBody:removeAllShapes(reduceMassAndMoment) end

---acts in each step until resetForces
---@param force {x: number, y: number}
---@param offset? {x: number, y: number}
function cc.PhysicsBody:applyForce(force, offset) end

---@param impulse {x: number, y: number}
---@param offset? {x: number, y: number}
function cc.PhysicsBody:applyImpulse(impulse, offset) end

---A part of a body that collides with others. Circles, boxes and polygons add mass to their body. Edges are outlines without an inside, for static bodies.
---@class cc.PhysicsShape: cc.Ref
cc.PhysicsShape = {}

---@return number # 0 unknown, 1 circle, 2 box, 3 polygon, 4 edgesegment, 5 edgebox, 6 edgepolygon, 7 edgechain
function cc.PhysicsShape:getType() end

---@return cc.PhysicsBody
function cc.PhysicsShape:getBody() end

---the point is in the scene's coordinates
---@param point {x: number, y: number}
---@return boolean
function cc.PhysicsShape:containsPoint(point) end

---@return {x: number, y: number}
function cc.PhysicsShape:getCenter() end

---@return {x: number, y: number}
function cc.PhysicsShape:getOffset() end

---@return number
function cc.PhysicsShape:getArea() end

---@return number
function cc.PhysicsShape:calculateDefaultMoment() end

---@return {density: number, restitution: number, friction: number}
function cc.PhysicsShape:getMaterial() end

---@param material {density: number, restitution: number, friction: number}
function cc.PhysicsShape:setMaterial(material) end

---@return number
function cc.PhysicsShape:getDensity() end

---also sets the mass, to density * area, but not the moment
---@param density number
function cc.PhysicsShape:setDensity(density) end

---@return number
function cc.PhysicsShape:getMass() end

---@param mass number
function cc.PhysicsShape:setMass(mass) end

---@return number
function cc.PhysicsShape:getMoment() end

---@param moment number
function cc.PhysicsShape:setMoment(moment) end

---@return number
function cc.PhysicsShape:getFriction() end

---@param friction number
function cc.PhysicsShape:setFriction(friction) end

---@return number
function cc.PhysicsShape:getRestitution() end

---@param restitution number
function cc.PhysicsShape:setRestitution(restitution) end

---@return number
function cc.PhysicsShape:getGroup() end

---Takes effect at once. Bodies with the same negative group don't collide.
---@param group number
function cc.PhysicsShape:setGroup(group) end

---@return number
function cc.PhysicsShape:getTag() end

---@param tag number
function cc.PhysicsShape:setTag(tag) end

---@return number
function cc.PhysicsShape:getCategoryBitmask() end

---@param bitmask number
function cc.PhysicsShape:setCategoryBitmask(bitmask) end

---@return number
function cc.PhysicsShape:getCollisionBitmask() end

---Takes effect for new contacts, not for bodies that touch already.
---@param bitmask number
function cc.PhysicsShape:setCollisionBitmask(bitmask) end

---@return number
function cc.PhysicsShape:getContactTestBitmask() end

---@param bitmask number
function cc.PhysicsShape:setContactTestBitmask(bitmask) end

---@param points {x: number, y: number}[]
---@return {x: number, y: number}
function cc.PhysicsShape:getPolyonCenter(points) end

---Moves the points, so that their centroid is at `center`.
---@param points {x: number, y: number}[]
---@param center? {x: number, y: number}
---@return {x: number, y: number}[]
function cc.PhysicsShape:recenterPoints(points, center) end

---@class cc.PhysicsShapeCircle: cc.PhysicsShape
cc.PhysicsShapeCircle = {}

---@return number
function cc.PhysicsShapeCircle:getRadius() end

---@param radius number
---@param material? {density: number, restitution: number, friction: number}
---@param offset? {x: number, y: number}
---@return cc.PhysicsShapeCircle
function cc.PhysicsShapeCircle:create(radius, material, offset) end

---@param radius number
---@return number
function cc.PhysicsShapeCircle:calculateArea(radius) end

---@param mass number
---@param radius number
---@param offset? {x: number, y: number}
---@return number
function cc.PhysicsShapeCircle:calculateMoment(mass, radius, offset) end

---@class cc.PhysicsShapePolygon: cc.PhysicsShape
cc.PhysicsShapePolygon = {}

---@return number
function cc.PhysicsShapePolygon:getPointsCount() end

---@param index number
---@return {x: number, y: number}
function cc.PhysicsShapePolygon:getPoint(index) end

---in the body's coordinates
---@return {x: number, y: number}[]
function cc.PhysicsShapePolygon:getPoints() end

---@param points {x: number, y: number}[]
---@param material? {density: number, restitution: number, friction: number}
---@param offset? {x: number, y: number}
---@return cc.PhysicsShapePolygon
function cc.PhysicsShapePolygon:create(points, material, offset) end

---@param points {x: number, y: number}[]
---@return number
function cc.PhysicsShapePolygon:calculateArea(points) end

---@param mass number
---@param points {x: number, y: number}[]
---@return number
function cc.PhysicsShapePolygon:calculateMoment(mass, points) end

---@class cc.PhysicsShapeBox: cc.PhysicsShape
cc.PhysicsShapeBox = {}

---@return {width: number, height: number}
function cc.PhysicsShapeBox:getSize() end

---@return number
function cc.PhysicsShapeBox:getPointsCount() end

---in the body's coordinates
---@return {x: number, y: number}[]
function cc.PhysicsShapeBox:getPoints() end

---@param size {width: number, height: number}
---@param material? {density: number, restitution: number, friction: number}
---@param offset? {x: number, y: number}
---@return cc.PhysicsShapeBox
function cc.PhysicsShapeBox:create(size, material, offset) end

---@param size {width: number, height: number}
---@return number
function cc.PhysicsShapeBox:calculateArea(size) end

---@param mass number
---@param size {width: number, height: number}
---@param offset? {x: number, y: number}
---@return number
function cc.PhysicsShapeBox:calculateMoment(mass, size, offset) end

---@class cc.PhysicsShapeEdgeSegment: cc.PhysicsShape
cc.PhysicsShapeEdgeSegment = {}

---in the scene's coordinates
---@return {x: number, y: number}
function cc.PhysicsShapeEdgeSegment:getPointA() end

---in the scene's coordinates
---@return {x: number, y: number}
function cc.PhysicsShapeEdgeSegment:getPointB() end

---@param a {x: number, y: number}
---@param b {x: number, y: number}
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@return cc.PhysicsShapeEdgeSegment
function cc.PhysicsShapeEdgeSegment:create(a, b, material, border) end

---@class cc.PhysicsShapeEdgeBox: cc.PhysicsShape
cc.PhysicsShapeEdgeBox = {}

---@return number
function cc.PhysicsShapeEdgeBox:getPointsCount() end

---in the body's coordinates
---@return {x: number, y: number}[]
function cc.PhysicsShapeEdgeBox:getPoints() end

---@param size {width: number, height: number}
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@param offset? {x: number, y: number}
---@return cc.PhysicsShapeEdgeBox
function cc.PhysicsShapeEdgeBox:create(size, material, border, offset) end

---@class cc.PhysicsShapeEdgePolygon: cc.PhysicsShape
cc.PhysicsShapeEdgePolygon = {}

---@return number
function cc.PhysicsShapeEdgePolygon:getPointsCount() end

---in the body's coordinates
---@return {x: number, y: number}[]
function cc.PhysicsShapeEdgePolygon:getPoints() end

---@param points {x: number, y: number}[]
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@return cc.PhysicsShapeEdgePolygon
function cc.PhysicsShapeEdgePolygon:create(points, material, border) end

---@class cc.PhysicsShapeEdgeChain: cc.PhysicsShape
cc.PhysicsShapeEdgeChain = {}

---@return number
function cc.PhysicsShapeEdgeChain:getPointsCount() end

---in the body's coordinates
---@return {x: number, y: number}[]
function cc.PhysicsShapeEdgeChain:getPoints() end

---@param points {x: number, y: number}[]
---@param material? {density: number, restitution: number, friction: number}
---@param border? number
---@return cc.PhysicsShapeEdgeChain
function cc.PhysicsShapeEdgeChain:create(points, material, border) end

---A contact of two shapes. Listeners get the same object in all phases, from the first touch to the separation.
---@class cc.PhysicsContact: cc.EventCustom
cc.PhysicsContact = {}

---@return cc.PhysicsShape|table
function cc.PhysicsContact:getShapeA() end

---@return cc.PhysicsShape|table
function cc.PhysicsContact:getShapeB() end

---@return number # 0 none, 1 begin, 2 presolve, 3 postsolve, 4 separate
function cc.PhysicsContact:getEventCode() end

---@return table
function cc.PhysicsContact:getContactData() end

---@return table
function cc.PhysicsContact:getPreContactData() end

---The values with which a collision was calculated. Valid only during the listener's call.
---@class cc.PhysicsContactPostSolve
cc.PhysicsContactPostSolve = {}

---@return number
function cc.PhysicsContactPostSolve:getFriction() end

---@return number
function cc.PhysicsContactPostSolve:getRestitution() end

---@return {x: number, y: number}
function cc.PhysicsContactPostSolve:getSurfaceVelocity() end

---The values with which a collision will be calculated. Listeners can change them for this frame. Valid only during the listener's call.
---@class cc.PhysicsContactPreSolve
cc.PhysicsContactPreSolve = {}

---@return number
function cc.PhysicsContactPreSolve:getFriction() end

---@param friction number
function cc.PhysicsContactPreSolve:setFriction(friction) end

---@return number
function cc.PhysicsContactPreSolve:getRestitution() end

---@param restitution number
function cc.PhysicsContactPreSolve:setRestitution(restitution) end

---@return {x: number, y: number}
function cc.PhysicsContactPreSolve:getSurfaceVelocity() end

---@param velocity {x: number, y: number}
function cc.PhysicsContactPreSolve:setSurfaceVelocity(velocity) end

---the shapes pass through each other until they have separated
function cc.PhysicsContactPreSolve:ignore() end

---Gets the contacts of a physics world. If onContactBegin returns false, the shapes pass through each other until they have separated; if onContactPreSolve does, they pass in this frame. If several listeners get the same contact, the last one decides.
---@class cc.EventListenerPhysicsContact: cc.EventListenerCustom
cc.EventListenerPhysicsContact = {}

---@return cc.EventListenerPhysicsContact
function cc.EventListenerPhysicsContact:create() end

---@return cc.EventListener|table
function cc.EventListenerPhysicsContact:clone() end

---@param handler function
---@param event number # 53 onContactBegin, 54 onContactPreSolve, 55 onContactPostSolve, 56 onContactSeparate
function cc.EventListenerPhysicsContact:registerScriptHandler(handler, event) end

---Gets only the contacts between two bodies.
---@class cc.EventListenerPhysicsContactWithBodies: cc.EventListenerPhysicsContact
cc.EventListenerPhysicsContactWithBodies = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@return cc.EventListenerPhysicsContactWithBodies
function cc.EventListenerPhysicsContactWithBodies:create(a, b) end

---Whether the listener gets the contacts of these shapes.
---@param a cc.PhysicsShape
---@param b cc.PhysicsShape
---@return boolean
function cc.EventListenerPhysicsContactWithBodies:hitTest(a, b) end

---Gets only the contacts between two shapes.
---@class cc.EventListenerPhysicsContactWithShapes: cc.EventListenerPhysicsContact
cc.EventListenerPhysicsContactWithShapes = {}

---@param a cc.PhysicsShape
---@param b cc.PhysicsShape
---@return cc.EventListenerPhysicsContactWithShapes
function cc.EventListenerPhysicsContactWithShapes:create(a, b) end

---Whether the listener gets the contacts of these shapes.
---@param a cc.PhysicsShape
---@param b cc.PhysicsShape
---@return boolean
function cc.EventListenerPhysicsContactWithShapes:hitTest(a, b) end

---Gets the contacts in which at least one of the two shapes belongs to a group.
---@class cc.EventListenerPhysicsContactWithGroup: cc.EventListenerPhysicsContact
cc.EventListenerPhysicsContactWithGroup = {}

---@param group number
---@return cc.EventListenerPhysicsContactWithGroup
function cc.EventListenerPhysicsContactWithGroup:create(group) end

---Whether the listener gets the contacts of these shapes.
---@param a cc.PhysicsShape
---@param b cc.PhysicsShape
---@return boolean
function cc.EventListenerPhysicsContactWithGroup:hitTest(a, b) end

---Connects two bodies while it is in their world. The bodies own the joint: it is destroyed with either of them, or by `destroy`. Two anchors are in the coordinates of their bodies, a single anchor is in those of the scene. Angles are in radians.
---@class cc.PhysicsJoint
cc.PhysicsJoint = {}

---@return cc.PhysicsBody
function cc.PhysicsJoint:getBodyA() end

---@return cc.PhysicsBody
function cc.PhysicsJoint:getBodyB() end

---@return cc.PhysicsWorld
function cc.PhysicsJoint:getWorld() end

function cc.PhysicsJoint:removeFormWorld() end

---@param joint cc.PhysicsJoint
function cc.PhysicsJoint:destroy(joint) end

---@return boolean
function cc.PhysicsJoint:isEnabled() end

---@param enable boolean
function cc.PhysicsJoint:setEnable(enable) end

---@return boolean
function cc.PhysicsJoint:isCollisionEnabled() end

---Sets whether the two bodies of the joint collide with each other. Switch this off if they overlap, such as a wheel and its car. Otherwise they push each other apart.
---@param enable boolean
function cc.PhysicsJoint:setCollisionEnable(enable) end

---@return number
function cc.PhysicsJoint:getMaxForce() end

---@param force number
function cc.PhysicsJoint:setMaxForce(force) end

---@return number
function cc.PhysicsJoint:getTag() end

---@param tag number
function cc.PhysicsJoint:setTag(tag) end

---Connects two bodies rigidly at one point. First, it moves both bodies to that point.
---@class cc.PhysicsJointFixed: cc.PhysicsJoint
cc.PhysicsJointFixed = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param anchr {x: number, y: number}
---@return cc.PhysicsJointFixed
function cc.PhysicsJointFixed:construct(a, b, anchr) end

---Connects two bodies at one point, around which they can turn.
---@class cc.PhysicsJointPin: cc.PhysicsJoint
cc.PhysicsJointPin = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param anchr {x: number, y: number}
---@return cc.PhysicsJointPin
function cc.PhysicsJointPin:construct(a, b, anchr) end

---Keeps the distance of two anchors between two limits, like a rope. By default, the limits are 0 and the distance at the time of construction.
---@class cc.PhysicsJointLimit: cc.PhysicsJoint
cc.PhysicsJointLimit = {}

---@return {x: number, y: number}
function cc.PhysicsJointLimit:getAnchr1() end

---@param anchr {x: number, y: number}
function cc.PhysicsJointLimit:setAnchr1(anchr) end

---@return {x: number, y: number}
function cc.PhysicsJointLimit:getAnchr2() end

---@param anchr {x: number, y: number}
function cc.PhysicsJointLimit:setAnchr2(anchr) end

---@return number
function cc.PhysicsJointLimit:getMin() end

---@param min number
function cc.PhysicsJointLimit:setMin(min) end

---@return number
function cc.PhysicsJointLimit:getMax() end

---@param max number
function cc.PhysicsJointLimit:setMax(max) end

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param anchr1 {x: number, y: number}
---@param anchr2 {x: number, y: number}
---@return cc.PhysicsJointLimit
function cc.PhysicsJointLimit:construct(a, b, anchr1, anchr2) end

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param anchr1 {x: number, y: number}
---@param anchr2 {x: number, y: number}
---@param min number
---@param max number
---@return cc.PhysicsJointLimit
function cc.PhysicsJointLimit:construct(a, b, anchr1, anchr2, min, max) end

---Keeps two anchors at a fixed distance, like a rod. By default, it is the distance at the time of construction.
---@class cc.PhysicsJointDistance: cc.PhysicsJoint
cc.PhysicsJointDistance = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param anchr1 {x: number, y: number}
---@param anchr2 {x: number, y: number}
---@return cc.PhysicsJointDistance
function cc.PhysicsJointDistance:construct(a, b, anchr1, anchr2) end

---@return number
function cc.PhysicsJointDistance:getDistance() end

---@param distance number
function cc.PhysicsJointDistance:setDistance(distance) end

---Pulls or pushes two anchors to the distance that they have at the time of construction.
---@class cc.PhysicsJointSpring: cc.PhysicsJoint
cc.PhysicsJointSpring = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param anchr1 {x: number, y: number}
---@param anchr2 {x: number, y: number}
---@param stiffness number
---@param damping number
---@return cc.PhysicsJointSpring
function cc.PhysicsJointSpring:construct(a, b, anchr1, anchr2, stiffness, damping) end

---@return {x: number, y: number}
function cc.PhysicsJointSpring:getAnchr1() end

---@param anchr {x: number, y: number}
function cc.PhysicsJointSpring:setAnchr1(anchr) end

---@return {x: number, y: number}
function cc.PhysicsJointSpring:getAnchr2() end

---@param anchr {x: number, y: number}
function cc.PhysicsJointSpring:setAnchr2(anchr) end

---@return number
function cc.PhysicsJointSpring:getRestLength() end

---@param length number
function cc.PhysicsJointSpring:setRestLength(length) end

---@return number
function cc.PhysicsJointSpring:getStiffness() end

---@param stiffness number
function cc.PhysicsJointSpring:setStiffness(stiffness) end

---@return number
function cc.PhysicsJointSpring:getDamping() end

---@param damping number
function cc.PhysicsJointSpring:setDamping(damping) end

---Lets an anchor of the second body slide along a groove in the first.
---@class cc.PhysicsJointGroove: cc.PhysicsJoint
cc.PhysicsJointGroove = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param grooveA {x: number, y: number}
---@param grooveB {x: number, y: number}
---@param anchr2 {x: number, y: number}
---@return cc.PhysicsJointGroove
function cc.PhysicsJointGroove:construct(a, b, grooveA, grooveB, anchr2) end

---@return {x: number, y: number}
function cc.PhysicsJointGroove:getGrooveA() end

---@param grooveA {x: number, y: number}
function cc.PhysicsJointGroove:setGrooveA(grooveA) end

---@return {x: number, y: number}
function cc.PhysicsJointGroove:getGrooveB() end

---@param grooveB {x: number, y: number}
function cc.PhysicsJointGroove:setGrooveB(grooveB) end

---@return {x: number, y: number}
function cc.PhysicsJointGroove:getAnchr2() end

---@param anchr {x: number, y: number}
function cc.PhysicsJointGroove:setAnchr2(anchr) end

---Turns two bodies back to the relative angle that they have at the time of construction.
---@class cc.PhysicsJointRotarySpring: cc.PhysicsJoint
cc.PhysicsJointRotarySpring = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param stiffness number
---@param damping number
---@return cc.PhysicsJointRotarySpring
function cc.PhysicsJointRotarySpring:construct(a, b, stiffness, damping) end

---@return number
function cc.PhysicsJointRotarySpring:getRestAngle() end

---Clockwise, unlike the angles of a PhysicsJointRotaryLimit.
---@param angle number
function cc.PhysicsJointRotarySpring:setRestAngle(angle) end

---@return number
function cc.PhysicsJointRotarySpring:getStiffness() end

---@param stiffness number
function cc.PhysicsJointRotarySpring:setStiffness(stiffness) end

---@return number
function cc.PhysicsJointRotarySpring:getDamping() end

---@param damping number
function cc.PhysicsJointRotarySpring:setDamping(damping) end

---Keeps the relative angle of two bodies between two limits. It is positive if the second body is turned counter-clockwise against the first.
---@class cc.PhysicsJointRotaryLimit: cc.PhysicsJoint
cc.PhysicsJointRotaryLimit = {}

---@return number
function cc.PhysicsJointRotaryLimit:getMin() end

---@param min number
function cc.PhysicsJointRotaryLimit:setMin(min) end

---@return number
function cc.PhysicsJointRotaryLimit:getMax() end

---@param max number
function cc.PhysicsJointRotaryLimit:setMax(max) end

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@return cc.PhysicsJointRotaryLimit
function cc.PhysicsJointRotaryLimit:construct(a, b) end

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param min number
---@param max number
---@return cc.PhysicsJointRotaryLimit
function cc.PhysicsJointRotaryLimit:construct(a, b, min, max) end

---Lets two bodies turn against each other in one direction only. `ratchet` is the angle between two clicks.
---@class cc.PhysicsJointRatchet: cc.PhysicsJoint
cc.PhysicsJointRatchet = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param phase number
---@param ratchet number
---@return cc.PhysicsJointRatchet
function cc.PhysicsJointRatchet:construct(a, b, phase, ratchet) end

---@return number
function cc.PhysicsJointRatchet:getAngle() end

---@param angle number
function cc.PhysicsJointRatchet:setAngle(angle) end

---@return number
function cc.PhysicsJointRatchet:getPhase() end

---@param phase number
function cc.PhysicsJointRatchet:setPhase(phase) end

---@return number
function cc.PhysicsJointRatchet:getRatchet() end

---@param ratchet number
function cc.PhysicsJointRatchet:setRatchet(ratchet) end

---Keeps the ratio of the angles of two bodies constant.
---@class cc.PhysicsJointGear: cc.PhysicsJoint
cc.PhysicsJointGear = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param phase number
---@param ratio number
---@return cc.PhysicsJointGear
function cc.PhysicsJointGear:construct(a, b, phase, ratio) end

---@return number
function cc.PhysicsJointGear:getPhase() end

---@param phase number
function cc.PhysicsJointGear:setPhase(phase) end

---@return number
function cc.PhysicsJointGear:getRatio() end

---@param ratio number
function cc.PhysicsJointGear:setRatio(ratio) end

---Turns two bodies against each other at a constant rate, in radians per second. If it is positive, the second body turns clockwise.
---@class cc.PhysicsJointMotor: cc.PhysicsJoint
cc.PhysicsJointMotor = {}

---@param a cc.PhysicsBody
---@param b cc.PhysicsBody
---@param rate number
---@return cc.PhysicsJointMotor
function cc.PhysicsJointMotor:construct(a, b, rate) end

---@return number
function cc.PhysicsJointMotor:getRate() end

---@param rate number
function cc.PhysicsJointMotor:setRate(rate) end

---A linked pair of shaders. Their sources may use the uniforms and functions that the engine inserts at their top.
---@class cc.GLProgram: cc.Ref
cc.GLProgram = {}

---@param vertexSource string|number
---@param fragmentSource string|number
---@return cc.GLProgram
function cc.GLProgram:createWithByteArrays(vertexSource, fragmentSource) end

---@param vertexFile string|number
---@param fragmentFile string|number
---@return cc.GLProgram
function cc.GLProgram:createWithFilenames(vertexFile, fragmentFile) end

---@param vertexSource string|number
---@param fragmentSource string|number
---@return boolean
function cc.GLProgram:initWithByteArrays(vertexSource, fragmentSource) end

---@param vertexFile string|number
---@param fragmentFile string|number
---@return boolean
function cc.GLProgram:initWithFilenames(vertexFile, fragmentFile) end

---@return boolean
function cc.GLProgram:link() end

function cc.GLProgram:use() end

---forgets the OpenGL objects of a lost context
function cc.GLProgram:reset() end

---looks up the engine's uniforms; link does this too
function cc.GLProgram:updateUniforms() end

---call it before link
---@param attributeName string|number
---@param index number
function cc.GLProgram:bindAttribLocation(attributeName, index) end

---@return number
function cc.GLProgram:getProgram() end

---@param name string|number
---@return number
function cc.GLProgram:getAttribLocation(name) end

---@param name string|number
---@return number
function cc.GLProgram:getUniformLocation(name) end

---@param name string|number
---@return number
function cc.GLProgram:getUniformLocationForName(name) end

---@return string
function cc.GLProgram:getVertexShaderLog() end

---@return string
function cc.GLProgram:getFragmentShaderLog() end

---@param at number
---@param i1 number
---@param i2 number
function cc.GLProgram:setUniformLocationWith2i(at, i1, i2) end

---@param at number
---@param i1 number
---@param i2 number
---@param i3 number
function cc.GLProgram:setUniformLocationWith3i(at, i1, i2, i3) end

---@param at number
---@param i1 number
---@param i2 number
---@param i3 number
---@param i4 number
function cc.GLProgram:setUniformLocationWith4i(at, i1, i2, i3, i4) end

---with the Director's model-view matrix
function cc.GLProgram:setUniformsForBuiltins() end

---@param modelView number[]
function cc.GLProgram:setUniformsForBuiltins(modelView) end

---@param at number
---@param i1 number
function cc.GLProgram:setUniformLocationI32(at, i1) end

---Sets `count` elements of an array, if the script gave enough numbers for them.
---@param location number
---@param values number[]
---@param count number
function cc.GLProgram:setUniformLocationWith2iv(location, values, count) end

---Sets `count` elements of an array, if the script gave enough numbers for them.
---@param location number
---@param values number[]
---@param count number
function cc.GLProgram:setUniformLocationWith3iv(location, values, count) end

---Sets `count` elements of an array, if the script gave enough numbers for them.
---@param location number
---@param values number[]
---@param count number
function cc.GLProgram:setUniformLocationWith4iv(location, values, count) end

---Sets `count` elements of an array, if the script gave enough numbers for them.
---@param location number
---@param values number[]
---@param count number
function cc.GLProgram:setUniformLocationWithMatrix2fv(location, values, count) end

---Sets `count` elements of an array, if the script gave enough numbers for them.
---@param location number
---@param values number[]
---@param count number
function cc.GLProgram:setUniformLocationWithMatrix3fv(location, values, count) end

---Sets `count` elements of an array, if the script gave enough numbers for them.
---@param location number
---@param values number[]
---@param count number
function cc.GLProgram:setUniformLocationWithMatrix4fv(location, values, count) end

---@param location number
---@param x number
---@param y? number
---@param z? number
---@param w? number
function cc.GLProgram:setUniformLocationF32(location, x, y, z, w) end

---@param name string|number
---@return any
function cc.GLProgram:getUniform(name) end

---@param name string|number
---@return any
function cc.GLProgram:getVertexAttrib(name) end

---@param vertexFile string|number
---@param fragmentFile string|number
---@return cc.GLProgram
function cc.GLProgram:create(vertexFile, fragmentFile) end

---@return cc.GLProgram
function cc.GLProgram:new() end

---For textures that keep their alpha in the lower half of the same image.
---@class cc.GLProgramETC1AtlasAlpha: cc.GLProgram
cc.GLProgramETC1AtlasAlpha = {}

---@param vertexFile string|number
---@param fragmentFile string|number
---@return cc.GLProgramETC1AtlasAlpha
function cc.GLProgramETC1AtlasAlpha:create(vertexFile, fragmentFile) end

---A program with values for its uniforms. Nodes share one state for each program, or create their own.
---@class cc.GLProgramState: cc.Ref
cc.GLProgramState = {}

---the program's shared state
---@param program cc.GLProgram
---@return cc.GLProgramState
function cc.GLProgramState:getOrCreateWithGLProgram(program) end

---@param key string|number
---@return cc.GLProgramState
function cc.GLProgramState:getOrCreateWithGLProgramName(key) end

---@param program cc.GLProgram|nil
function cc.GLProgramState:setGLProgram(program) end

---@return cc.GLProgram|table
function cc.GLProgramState:getGLProgram() end

---@param modelView number[]
function cc.GLProgramState:apply(modelView) end

---@param name string|number
---@param value number
function cc.GLProgramState:setUniformInt(name, value) end

---@param name string|number
---@param value number
function cc.GLProgramState:setUniformFloat(name, value) end

---@param name string|number
---@param value {x: number, y: number}
function cc.GLProgramState:setUniformVec2(name, value) end

---@param name string|number
---@param value {x: number, y: number, z: number}
function cc.GLProgramState:setUniformVec3(name, value) end

---@param name string|number
---@param value {x: number, y: number, z: number, w: number}
function cc.GLProgramState:setUniformVec4(name, value) end

---@param name string|number
---@param value number[]
function cc.GLProgramState:setUniformMat4(name, value) end

---@return number
function cc.GLProgramState:getUniformCount() end

---@return number
function cc.GLProgramState:getVertexAttribCount() end

---@return number
function cc.GLProgramState:getVertexAttribsFlags() end

---`offset` is a position in the buffer that is bound when the program draws.
---@param name string|number
---@param size number
---@param type number
---@param normalized boolean
---@param stride number
---@param offset number
function cc.GLProgramState:setVertexAttribPointer(name, size, type, normalized, stride, offset) end

---@param name string|number
---@param size number
---@param type number
---@param normalized boolean
---@param stride number
---@param numbers table
---@param count number
function cc.GLProgramState:setVertexAttribPointer(name, size, type, normalized, stride, numbers, count) end

---@param name string|number
---@param texture number
function cc.GLProgramState:setUniformTexture(name, texture) end

---@param name string|number
---@param texture cc.Texture2D|nil
function cc.GLProgramState:setUniformTexture(name, texture) end

---@param program cc.GLProgram
---@return cc.GLProgramState
function cc.GLProgramState:create(program) end

---@param key string|number
---@return cc.GLProgramState
function cc.GLProgramState:create(key) end

---Shader programs by name: the built-in ones, and those that the game adds.
---@class cc.GLProgramCache: cc.Ref
cc.GLProgramCache = {}

---@return cc.GLProgramCache
function cc.GLProgramCache:getInstance() end

function cc.GLProgramCache:destroyInstance() end

---Nil if no program has this key. A built-in program is compiled when it is first needed, because compiling all of them would take longer than the rest of the start.
---@param key string|number
---@return cc.GLProgram|table
function cc.GLProgramCache:getGLProgram(key) end

---ignored if the key is in use
---@param program cc.GLProgram
---@param key string|number
function cc.GLProgramCache:addGLProgram(program, key) end

---compiles the built-in programs that aren't compiled yet
function cc.GLProgramCache:loadDefaultGLPrograms() end

---compiles the built-in programs again, after the GL context was lost
function cc.GLProgramCache:reloadDefaultGLPrograms() end

---@return cc.GLProgramCache
function cc.GLProgramCache:new() end

---Shows a skeleton in its current pose. SkeletonAnimation animates it. It ignores the colour and opacity of its parents.
---@class sp.Skeleton: cc.Node
sp.Skeleton = {}

function sp.Skeleton:setToSetupPose() end

function sp.Skeleton:setBonesToSetupPose() end

---Resets the colours, attachments and drawing order of the slots. The attachments come from the current skin.
function sp.Skeleton:setSlotsToSetupPose() end

---Replaces the attachments of the previous skin. After the first call, also call setSlotsToSetupPose. Returns false when there is no skin of that name.
---@param name string|number
---@return boolean
function sp.Skeleton:setSkin(name) end

---draws immediately, not through the command queue
---@param transform number[]
---@param transformUpdated boolean
function sp.Skeleton:onDraw(transform, transformUpdated) end

---@return {src: number, dst: number}
function sp.Skeleton:getBlendFunc() end

---@param blendFunc {src: number, dst: number}
function sp.Skeleton:setBlendFunc(blendFunc) end

---A skeleton that plays its animations while it is in a running scene.
---@class sp.SkeletonAnimation: sp.Skeleton
sp.SkeletonAnimation = {}

---Sets the duration of the cross-fade from one animation to another, in seconds.
---@param fromAnimation string|number
---@param toAnimation string|number
---@param duration number
function sp.SkeletonAnimation:setMix(fromAnimation, toAnimation, duration) end

function sp.SkeletonAnimation:clearTracks() end

---@param trackIndex? number
function sp.SkeletonAnimation:clearTrack(trackIndex) end

---@param skeletonDataFile string|number
---@param atlasFile string|number
---@param scale? number
---@return sp.SkeletonAnimation
function sp.SkeletonAnimation:create(skeletonDataFile, atlasFile, scale) end

---@param track number
---@param name string|number
---@param loop boolean
function sp.SkeletonAnimation:setAnimation(track, name, loop) end

---Plays an animation after the last one of the track has played for `delay` seconds, or has ended if `delay` is 0.
---@param trackIndex number
---@param name string|number
---@param loop boolean
---@param delay? number
function sp.SkeletonAnimation:addAnimation(trackIndex, name, loop, delay) end

---@param track number
---@param type number # 0 start, 1 end, 2 complete, 3 event
---@param event any
---@param loopCount number
function sp.SkeletonAnimation:onAnimationStateEvent(track, type, event, loopCount) end

---@param source number
---@param destination number
function sp.SkeletonAnimation:setBlendFunc(source, destination) end

---@param arg1 function
function sp.SkeletonAnimation:registerSpEventHandler(arg1) end

function sp.SkeletonAnimation:unregisterSpEventHandler() end

---@param timeScale number
function sp.SkeletonAnimation:setTimeScale(timeScale) end

---@param debugSlots boolean
function sp.SkeletonAnimation:setDebugSlots(debugSlots) end

---@param debugBones boolean
function sp.SkeletonAnimation:setDebugBones(debugBones) end

---@param premultipliedAlpha boolean
function sp.SkeletonAnimation:setPremultipliedAlpha(premultipliedAlpha) end

---Plays sound events, which the project files of the game define. See docs/sound.md.
---@class _fmod
_fmod = {}

---@return lightuserdata
function _fmod.get_sound_system() end

---@param project string|number
function _fmod.load_sound(project) end

---@param bank string|number
function _fmod.load_fsb(bank) end

---@param event string|number
---@return lightuserdata
function _fmod.load_event(event) end

---@param group string|number
---@param cacheEvents boolean
---@return lightuserdata
function _fmod.get_group(group, cacheEvents) end

---@param event string|number
---@param x number
---@param y number
---@return lightuserdata
function _fmod.play_sound(event, x, y) end

---@param event lightuserdata
---@param x number
---@param y number
---@return boolean
function _fmod.play_event(event, x, y) end

---@param event lightuserdata
function _fmod.start_event(event) end

---@param event lightuserdata
---@param immediate boolean
function _fmod.stop_event(event, immediate) end

---@param event lightuserdata
---@param parameter string|number
---@return boolean
function _fmod.key_off_by_name(event, parameter) end

---@param event lightuserdata
---@param data boolean
---@param wait boolean
function _fmod.release_event(event, data, wait) end

---@param event lightuserdata
function _fmod.free_event(event) end

---@param event lightuserdata
---@param mute boolean
function _fmod.set_event_mute(event, mute) end

---@param event lightuserdata
---@param volume number
function _fmod.set_event_volume(event, volume) end

---@param event lightuserdata
---@param paused boolean
function _fmod.set_event_paused(event, paused) end

---@param event lightuserdata
---@return number
function _fmod.get_event_volume(event) end

---@param event lightuserdata
---@return number
function _fmod.get_state(event) end

---@param event lightuserdata
---@return boolean
function _fmod.is_playing(event) end

---@param event lightuserdata
---@return boolean
function _fmod.is_channels_active(event) end

---@param category string|number
---@param volume number
function _fmod.set_group_volume(category, volume) end

---@param category string|number
---@param mute boolean
function _fmod.set_category_mute(category, mute) end

---@param category string|number
---@param paused boolean
function _fmod.set_category_paused(category, paused) end

---@param mute boolean
function _fmod.set_system_mute(mute) end

---@param x number
---@param y number
function _fmod.set_listener_pos(x, y) end

function _fmod.pause_all() end

function _fmod.resume_all() end

function _fmod.reload_system() end

---An image within a texture: its rectangle, and its position in the original image, whose transparent margins were cut off. Sizes are in points, unless a name says pixels.
---@class cc.SpriteFrame: cc.Ref
cc.SpriteFrame = {}

---@return cc.SpriteFrame
function cc.SpriteFrame:clone() end

---if the frame was created with a file name, getTexture loads the texture
---@return cc.Texture2D
function cc.SpriteFrame:getTexture() end

---if the frame was created with a file name, getTexture loads the texture
---@param texture cc.Texture2D|nil
function cc.SpriteFrame:setTexture(texture) end

---whether the texture holds the image rotated clockwise by 90 degrees
---@return boolean
function cc.SpriteFrame:isRotated() end

---whether the texture holds the image rotated clockwise by 90 degrees
---@param rotated boolean
function cc.SpriteFrame:setRotated(rotated) end

---@return {x: number, y: number, width: number, height: number}
function cc.SpriteFrame:getRect() end

---@param rect {x: number, y: number, width: number, height: number}
function cc.SpriteFrame:setRect(rect) end

---@return {x: number, y: number, width: number, height: number}
function cc.SpriteFrame:getRectInPixels() end

---@param rect {x: number, y: number, width: number, height: number}
function cc.SpriteFrame:setRectInPixels(rect) end

---From the centre of the original image to that of the trimmed one.
---@return {x: number, y: number}
function cc.SpriteFrame:getOffset() end

---From the centre of the original image to that of the trimmed one.
---@param offset {x: number, y: number}
function cc.SpriteFrame:setOffset(offset) end

---@return {x: number, y: number}
function cc.SpriteFrame:getOffsetInPixels() end

---@param offset {x: number, y: number}
function cc.SpriteFrame:setOffsetInPixels(offset) end

---@return {width: number, height: number}
function cc.SpriteFrame:getOriginalSize() end

---doesn't change the size in pixels
---@param size {width: number, height: number}
function cc.SpriteFrame:setOriginalSize(size) end

---@return {width: number, height: number}
function cc.SpriteFrame:getOriginalSizeInPixels() end

---@param size {width: number, height: number}
function cc.SpriteFrame:setOriginalSizeInPixels(size) end

---@param filename string|number
---@param rect {x: number, y: number, width: number, height: number}
---@return cc.SpriteFrame
function cc.SpriteFrame:create(filename, rect) end

---@param filename string|number
---@param rectInPixels {x: number, y: number, width: number, height: number}
---@param rotated boolean
---@param offsetInPixels {x: number, y: number}
---@param originalSizeInPixels {width: number, height: number}
---@return cc.SpriteFrame
function cc.SpriteFrame:create(filename, rectInPixels, rotated, offsetInPixels, originalSizeInPixels) end

---@param texture cc.Texture2D|nil
---@param rect {x: number, y: number, width: number, height: number}
---@return cc.SpriteFrame
function cc.SpriteFrame:createWithTexture(texture, rect) end

---@param texture cc.Texture2D|nil
---@param rectInPixels {x: number, y: number, width: number, height: number}
---@param rotated boolean
---@param offsetInPixels {x: number, y: number}
---@param originalSizeInPixels {width: number, height: number}
---@return cc.SpriteFrame
function cc.SpriteFrame:createWithTexture(texture, rectInPixels, rotated, offsetInPixels, originalSizeInPixels) end

---@param texture cc.Texture2D
---@param rect {x: number, y: number, width: number, height: number}
---@return boolean
function cc.SpriteFrame:initWithTexture(texture, rect) end

---@param texture cc.Texture2D
---@param rectInPixels {x: number, y: number, width: number, height: number}
---@param rotated boolean
---@param offsetInPixels {x: number, y: number}
---@param originalSizeInPixels {width: number, height: number}
---@return boolean
function cc.SpriteFrame:initWithTexture(texture, rectInPixels, rotated, offsetInPixels, originalSizeInPixels) end

---@param filename string|number
---@param rect {x: number, y: number, width: number, height: number}
---@return boolean
function cc.SpriteFrame:initWithTextureFilename(filename, rect) end

---@param filename string|number
---@param rectInPixels {x: number, y: number, width: number, height: number}
---@param rotated boolean
---@param offsetInPixels {x: number, y: number}
---@param originalSizeInPixels {width: number, height: number}
---@return boolean
function cc.SpriteFrame:initWithTextureFilename(filename, rectInPixels, rotated, offsetInPixels, originalSizeInPixels) end

---Shows one rectangle of a texture. Below a SpriteBatchNode it doesn't draw itself: it keeps its quad in the atlas of that node up to date.
---@class cc.Sprite: cc.Node
cc.Sprite = {}

---@param spriteFrameName string|number
---@return cc.Sprite
function cc.Sprite:createWithSpriteFrameName(spriteFrameName) end

---@return cc.Texture2D
function cc.Sprite:getTexture() end

---a new object that describes what the sprite shows
---@return cc.SpriteFrame
function cc.Sprite:getSpriteFrame() end

---@param frame cc.SpriteFrame
---@return boolean
function cc.Sprite:isFrameDisplayed(frame) end

---@param animationName string|number
---@param frameIndex number
function cc.Sprite:setDisplayFrameWithAnimationName(animationName, frameIndex) end

---@return {x: number, y: number, width: number, height: number}
function cc.Sprite:getTextureRect() end

---@return boolean
function cc.Sprite:isTextureRectRotated() end

---@param rect {x: number, y: number, width: number, height: number}
function cc.Sprite:setVertexRect(rect) end

---Lower left corner of the visible rectangle within the content size.
---@return {x: number, y: number}
function cc.Sprite:getOffsetPosition() end

---@return boolean
function cc.Sprite:isFlippedX() end

---@param flippedX boolean
function cc.Sprite:setFlippedX(flippedX) end

---@return boolean
function cc.Sprite:isFlippedY() end

---@param flippedY boolean
function cc.Sprite:setFlippedY(flippedY) end

---hides the sprite, but not its children
---@param disable boolean
function cc.Sprite:setDisableDraw(disable) end

---`cleanup` as in removeFromParent
---@param cleanup boolean
function cc.Sprite:removeAllChildrenWithCleanup(cleanup) end

---writes the quad to the atlas, if it is out of date
function cc.Sprite:updateTransform() end

---@return cc.SpriteBatchNode|table
function cc.Sprite:getBatchNode() end

---@param batchNode cc.SpriteBatchNode|nil
function cc.Sprite:setBatchNode(batchNode) end

---the atlas of the batch node
---@return any
function cc.Sprite:getTextureAtlas() end

---@return number
function cc.Sprite:getAtlasIndex() end

---@param atlasIndex number
function cc.Sprite:setAtlasIndex(atlasIndex) end

---the quad in the atlas is out of date
---@return boolean
function cc.Sprite:isDirty() end

---the quad in the atlas is out of date
---@param dirty boolean
function cc.Sprite:setDirty(dirty) end

---has no effect
---@param textureAtlas nil
function cc.Sprite:setTextureAtlas(textureAtlas) end

---white, without a size
---@return cc.Sprite
function cc.Sprite:create() end

---@param filename string|number
---@param rect? {x: number, y: number, width: number, height: number}
---@return cc.Sprite
function cc.Sprite:create(filename, rect) end

---@param texture cc.Texture2D|nil
---@param rect? {x: number, y: number, width: number, height: number}
---@param rotated? boolean
---@return cc.Sprite
function cc.Sprite:createWithTexture(texture, rect, rotated) end

---@param spriteFrame cc.SpriteFrame|nil
---@return cc.Sprite
function cc.Sprite:createWithSpriteFrame(spriteFrame) end

---@param texture cc.Texture2D|nil
function cc.Sprite:setTexture(texture) end

---@param filename string|number
function cc.Sprite:setTexture(filename) end

---@param spriteFrame cc.SpriteFrame|nil
function cc.Sprite:setSpriteFrame(spriteFrame) end

---@param spriteFrameName string|number
function cc.Sprite:setSpriteFrame(spriteFrameName) end

---@param rect {x: number, y: number, width: number, height: number}
function cc.Sprite:setTextureRect(rect) end

---@param rect {x: number, y: number, width: number, height: number}
---@param rotated boolean
---@param untrimmedSize {width: number, height: number}
function cc.Sprite:setTextureRect(rect, rotated, untrimmedSize) end

---@param source number
---@param destination number
function cc.Sprite:setBlendFunc(source, destination) end

---Draws all sprites below it in one draw call. The sprites share its texture, and write their quads to its atlas in drawing order.
---@class cc.SpriteBatchNode: cc.Node
cc.SpriteBatchNode = {}

---also appends the sprites below it
---@param sprite cc.Sprite
function cc.SpriteBatchNode:appendChild(sprite) end

---Adds a child that uses the existing quad at `atlasIndex`.
---@param child cc.Sprite
---@param atlasIndex number
---@param tag number
---@return cc.SpriteBatchNode|table
function cc.SpriteBatchNode:addSpriteWithoutQuad(child, atlasIndex, tag) end

---@param reorder boolean
function cc.SpriteBatchNode:reorderBatch(reorder) end

---`cleanup` as in removeFromParent
---@param cleanup boolean
function cc.SpriteBatchNode:removeAllChildrenWithCleanup(cleanup) end

---@param sprite cc.Sprite
---@return number
function cc.SpriteBatchNode:lowestAtlasIndexInChild(sprite) end

---@param sprite cc.Sprite
---@param localZOrder number
---@return number
function cc.SpriteBatchNode:atlasIndexForChild(sprite, localZOrder) end

---@param textureAtlas any|nil
function cc.SpriteBatchNode:setTextureAtlas(textureAtlas) end

---@return cc.Texture2D
function cc.SpriteBatchNode:getTexture() end

function cc.SpriteBatchNode:increaseAtlasCapacity() end

---@return any
function cc.SpriteBatchNode:getTextureAtlas() end

---@param sprite cc.Sprite
---@param index number
function cc.SpriteBatchNode:insertQuadFromSprite(sprite, index) end

---@param texture cc.Texture2D|nil
function cc.SpriteBatchNode:setTexture(texture) end

---@param parent cc.Sprite
---@param index number
---@return number
function cc.SpriteBatchNode:rebuildIndexInOrder(parent, index) end

---@param sprite cc.Sprite
---@return number
function cc.SpriteBatchNode:highestAtlasIndexInChild(sprite) end

---@param index number
---@param cleanup boolean
function cc.SpriteBatchNode:removeChildAtIndex(index, cleanup) end

---@param sprite cc.Sprite
function cc.SpriteBatchNode:removeSpriteFromAtlas(sprite) end

---in the order of their quads
---@return table
function cc.SpriteBatchNode:getDescendants() end

---@param fileImage string|number
---@param capacity? number
---@return cc.SpriteBatchNode
function cc.SpriteBatchNode:create(fileImage, capacity) end

---@param texture cc.Texture2D
---@param capacity? number
---@return cc.SpriteBatchNode
function cc.SpriteBatchNode:createWithTexture(texture, capacity) end

---@param source number
---@param destination number
function cc.SpriteBatchNode:setBlendFunc(source, destination) end

---One frame of an animation, with its duration in delay units.
---@class cc.AnimationFrame: cc.Ref
cc.AnimationFrame = {}

---also copies the sprite frame
---@return cc.AnimationFrame
function cc.AnimationFrame:clone() end

---@return cc.SpriteFrame
function cc.AnimationFrame:getSpriteFrame() end

---@param frame cc.SpriteFrame|nil
function cc.AnimationFrame:setSpriteFrame(frame) end

---@return number
function cc.AnimationFrame:getDelayUnits() end

---@param delayUnits number
function cc.AnimationFrame:setDelayUnits(delayUnits) end

---sent to listeners when the frame is shown
---@return table
function cc.AnimationFrame:getUserInfo() end

---sent to listeners when the frame is shown
---@param userInfo table
function cc.AnimationFrame:setUserInfo(userInfo) end

---@param spriteFrame cc.SpriteFrame|nil
---@param delayUnits number
---@param userInfo table
---@return cc.AnimationFrame
function cc.AnimationFrame:create(spriteFrame, delayUnits, userInfo) end

---A sequence of sprite frames and their durations. The action Animate plays it on a sprite.
---@class cc.Animation: cc.Ref
cc.Animation = {}

---the copy shares the frame objects
---@return cc.Animation
function cc.Animation:clone() end

---adds a frame that is shown for one delay unit
---@param frame cc.SpriteFrame
function cc.Animation:addSpriteFrame(frame) end

---@param filename string|number
function cc.Animation:addSpriteFrameWithFile(filename) end

---@param texture cc.Texture2D
---@param rect {x: number, y: number, width: number, height: number}
function cc.Animation:addSpriteFrameWithTexture(texture, rect) end

---@return cc.AnimationFrame[]
function cc.Animation:getFrames() end

---@param frames cc.AnimationFrame[]
function cc.Animation:setFrames(frames) end

---@return number
function cc.Animation:getTotalDelayUnits() end

---@return number
function cc.Animation:getDelayPerUnit() end

---@param seconds number
function cc.Animation:setDelayPerUnit(seconds) end

---@return number
function cc.Animation:getDuration() end

---Whether the sprite gets back its former frame when the animation ends.
---@return boolean
function cc.Animation:getRestoreOriginalFrame() end

---Whether the sprite gets back its former frame when the animation ends.
---@param restore boolean
function cc.Animation:setRestoreOriginalFrame(restore) end

---@return number
function cc.Animation:getLoops() end

---@param loops number
function cc.Animation:setLoops(loops) end

---@return cc.Animation
function cc.Animation:create() end

---@param frames cc.AnimationFrame[]
---@param delayPerUnit number
---@param loops? number
---@return cc.Animation
function cc.Animation:create(frames, delayPerUnit, loops) end

---@param frames cc.SpriteFrame[]
---@param delay? number
---@param loops? number
---@return cc.Animation
function cc.Animation:createWithSpriteFrames(frames, delay, loops) end

---The frames of all loaded sprite sheets, by name. A frame that was removed is loaded again when it is requested.
---@class cc.SpriteFrameCache: cc.Ref
cc.SpriteFrameCache = {}

---@return cc.SpriteFrameCache
function cc.SpriteFrameCache:getInstance() end

function cc.SpriteFrameCache:destroyInstance() end

---@param frame cc.SpriteFrame
---@param name string|number
function cc.SpriteFrameCache:addSpriteFrame(frame, name) end

function cc.SpriteFrameCache:removeSpriteFrames() end

function cc.SpriteFrameCache:removeUnusedSpriteFrames() end

---@param name string|number
function cc.SpriteFrameCache:removeSpriteFrameByName(name) end

---@param plist string|number
function cc.SpriteFrameCache:removeSpriteFramesFromFile(plist) end

---@param texture cc.Texture2D
function cc.SpriteFrameCache:removeSpriteFramesFromTexture(texture) end

---@param platform number
function cc.SpriteFrameCache:setSimulatePlatform(platform) end

---Loads each sheet once. If `hero.plist` doesn't name its picture, it is `hero.png`.
---@param plist string|number
function cc.SpriteFrameCache:addSpriteFrames(plist) end

---@param plist string|number
---@param textureFileName string|number
function cc.SpriteFrameCache:addSpriteFrames(plist, textureFileName) end

---@param plist string|number
---@param texture cc.Texture2D
function cc.SpriteFrameCache:addSpriteFrames(plist, texture) end

---@param name string|number
---@return cc.SpriteFrame
function cc.SpriteFrameCache:getSpriteFrame(name) end

---has no effect
---@return boolean
function cc.SpriteFrameCache:init() end

---The animations of the game, by name.
---@class cc.AnimationCache: cc.Ref
cc.AnimationCache = {}

---@return cc.AnimationCache
function cc.AnimationCache:getInstance() end

function cc.AnimationCache:destroyInstance() end

---@return boolean
function cc.AnimationCache:init() end

---nil when there is none
---@param name string|number
---@return cc.Animation
function cc.AnimationCache:getAnimation(name) end

---@param animation cc.Animation
---@param name string|number
function cc.AnimationCache:addAnimation(animation, name) end

---@param name string|number
function cc.AnimationCache:removeAnimation(name) end

---Sprite sheets that the dictionary names are searched for relative to the file `plist`.
---@param dictionary table
---@param plist string|number
function cc.AnimationCache:addAnimationsWithDictionary(dictionary, plist) end

---@param plist string|number
function cc.AnimationCache:addAnimations(plist) end

---@return cc.AnimationCache
function cc.AnimationCache:new() end

---Sells products in the game, and restores purchases. See docs/services.md.
---@class _ZuvIzuzo
_ZuvIzuzo = {}

function _ZuvIzuzo.initStore() end

---@param product string|number
---@param extra string|number
---@param quantity string|number
---@param unused string|number
---@param account string|number
function _ZuvIzuzo.buyTool(product, extra, quantity, unused, account) end

function _ZuvIzuzo.restoreProducts() end

---@return string
function _ZuvIzuzo.getSN() end

---@return string
function _ZuvIzuzo.getRt() end

---@return string
function _ZuvIzuzo.getRecepit() end

---@param id string|number
---@return string
function _ZuvIzuzo.getChannelById(id) end

---@return string
function _ZuvIzuzo.getPayChannel() end

---@return string
function _ZuvIzuzo.getPackageType() end

---@return boolean
function _ZuvIzuzo.isExitView() end

function _ZuvIzuzo.tryExit() end

---has no effect
---@param arg1 string|number
---@param arg2 string|number
---@param arg3 string|number
---@param arg4 string|number
---@param arg5 string|number
---@param arg6 string|number
---@param arg7 string|number
---@param arg8 string|number
---@param arg9 string|number
---@param arg10 string|number
---@param arg11 string|number
function _ZuvIzuzo.regProduct(arg1, arg2, arg3, arg4, arg5, arg6, arg7, arg8, arg9, arg10, arg11) end

function _ZuvIzuzo.regNorvaneProduct() end

---Creates a tree of widgets from a layout file of the studio editor.
---@class ccs.GUIReader: cc.Ref
ccs.GUIReader = {}

---@return ccs.GUIReader
function ccs.GUIReader:getInstance() end

function ccs.GUIReader:destroyInstance() end

---Returns the root, or nil. Adds the animations of the file to the ActionManagerEx.
---@param fileName string|number
---@return ccui.Widget|table
function ccs.GUIReader:widgetFromJsonFile(fileName) end

---the folder of the last file, ending in "/"
---@return string
function ccs.GUIReader:getFilePath() end

---"1.2.3.4" gives 1234
---@param version string|number
---@return number
function ccs.GUIReader:getVersionInteger(version) end

---A named animation of a layout. It can change any number of widgets.
---@class ccs.ActionObject: cc.Ref
ccs.ActionObject = {}

---@param name string|number
function ccs.ActionObject:setName(name) end

---@return string
function ccs.ActionObject:getName() end

---@param loop boolean
function ccs.ActionObject:setLoop(loop) end

---@return boolean
function ccs.ActionObject:getLoop() end

---the duration of a frame
---@param seconds number
function ccs.ActionObject:setUnitTime(seconds) end

---@return number
function ccs.ActionObject:getUnitTime() end

---in seconds, with the unit time of the file
---@return number
function ccs.ActionObject:getTotalTime() end

---only stored: playing doesn't read or advance it
---@param time number
function ccs.ActionObject:setCurrentTime(time) end

---@return number
function ccs.ActionObject:getCurrentTime() end

---the widgets keep their current state
function ccs.ActionObject:stop() end

---does nothing, because there is no resume and games wait for the end
function ccs.ActionObject:pause() end

---@return boolean
function ccs.ActionObject:isPlaying() end

---shows the animation at this time, in seconds
---@param time number
function ccs.ActionObject:updateToFrameByTime(time) end

---checks in each frame whether the animation has ended
---@param seconds number
function ccs.ActionObject:simulationActionUpdate(seconds) end

---@param node any
function ccs.ActionObject:addActionNode(node) end

---@param node any
function ccs.ActionObject:removeActionNode(node) end

---from the start
function ccs.ActionObject:play() end

---`callback` is called at each end of the animation, also in later plays.
---@param callback cc.CallFunc|nil
function ccs.ActionObject:play(callback) end

---@return ccs.ActionObject
function ccs.ActionObject:new() end

---The UI animations of all loaded layouts. They are found by the file name of the layout, without its folder, and by their own name. If a layout is loaded again, its name still refers to the first load as long as that has widgets. Then it refers to the next load.
---@class ccs.ActionManagerEx: cc.Ref
ccs.ActionManagerEx = {}

---@return ccs.ActionManagerEx
function ccs.ActionManagerEx:getInstance() end

function ccs.ActionManagerEx:destroyInstance() end

---@param jsonName string|number
---@param actionName string|number
---@return ccs.ActionObject
function ccs.ActionManagerEx:getActionByName(jsonName, actionName) end

---also stops them
---@param jsonName string|number
function ccs.ActionManagerEx:releaseActionsByJsonName(jsonName) end

---Animations that are playing continue to their end, but don't call their callbacks.
function ccs.ActionManagerEx:releaseActions() end

---@param jsonName string|number
---@param actionName string|number
---@param callback? cc.CallFunc|nil
---@return ccs.ActionObject
function ccs.ActionManagerEx:playActionByName(jsonName, actionName, callback) end

---Creates a tree of nodes with their components from a scene file of the studio editor.
---@class ccs.SceneReader
ccs.SceneReader = {}

---@return ccs.SceneReader
function ccs.SceneReader:getInstance() end

---also removes the triggers, and stops all sound
function ccs.SceneReader:destroyInstance() end

---@return string
function ccs.SceneReader:sceneReaderVersion() end

---the default type
---@return number # 0 empty node, 1 render node
function ccs.SceneReader:getAttachComponentType() end

---Searches the last scene, depth first. Returns nil when there is no such node, or when the scene is destroyed.
---@param tag number
---@return cc.Node|table
function ccs.SceneReader:getNodeByTag(tag) end

---Returns the root, or nil. Passes the triggers of the file to `__onParseConfig`.
---@param fileName string|number
---@param type? number # 0 empty node, 1 render node
---@return cc.Node|table
function ccs.SceneReader:createNodeWithSceneFile(fileName, type) end

---@param target any
function ccs.SceneReader:setTarget(target) end

---Named values of a game object. A value that a game hasn't set comes from the JSON file. If the file doesn't have it either, the getters return the default.
---@class ccs.ComAttribute: cc.Component
ccs.ComAttribute = {}

---@return ccs.ComAttribute
function ccs.ComAttribute:create() end

---@return cc.Ref|table
function ccs.ComAttribute:createInstance() end

---replaces the previous file
---@param jsonFile string|number
---@return boolean
function ccs.ComAttribute:parse(jsonFile) end

---@param key string|number
---@param value number
function ccs.ComAttribute:setInt(key, value) end

---@param key string|number
---@param value number
function ccs.ComAttribute:setFloat(key, value) end

---@param key string|number
---@param value boolean
function ccs.ComAttribute:setBool(key, value) end

---@param key string|number
---@param value string|number
function ccs.ComAttribute:setString(key, value) end

---@param key string|number
---@param def? number
---@return number
function ccs.ComAttribute:getInt(key, def) end

---@param key string|number
---@param def? number
---@return number
function ccs.ComAttribute:getFloat(key, def) end

---@param key string|number
---@param def? boolean
---@return boolean
function ccs.ComAttribute:getBool(key, def) end

---@param key string|number
---@param def? string|number
---@return string
function ccs.ComAttribute:getString(key, def) end

---The music or the sound effect of a game object. It only stores the name of a file. All components play through the same SimpleAudioEngine, so pausing or stopping sounds affects the other components, too.
---@class ccs.ComAudio: cc.Component
ccs.ComAudio = {}

---@return ccs.ComAudio
function ccs.ComAudio:create() end

---@return cc.Ref|table
function ccs.ComAudio:createInstance() end

---@param file string|number
function ccs.ComAudio:setFile(file) end

---@return string
function ccs.ComAudio:getFile() end

---@param loop boolean
function ccs.ComAudio:setLoop(loop) end

---@return boolean
function ccs.ComAudio:isLoop() end

---@param file string|number
function ccs.ComAudio:preloadBackgroundMusic(file) end

function ccs.ComAudio:pauseBackgroundMusic() end

function ccs.ComAudio:resumeBackgroundMusic() end

function ccs.ComAudio:rewindBackgroundMusic() end

---@return boolean
function ccs.ComAudio:willPlayBackgroundMusic() end

---@return boolean
function ccs.ComAudio:isBackgroundMusicPlaying() end

---@return number
function ccs.ComAudio:getBackgroundMusicVolume() end

---@param volume number
function ccs.ComAudio:setBackgroundMusicVolume(volume) end

---@param file string|number
function ccs.ComAudio:preloadEffect(file) end

---@param file string|number
function ccs.ComAudio:unloadEffect(file) end

---@param soundId number
function ccs.ComAudio:pauseEffect(soundId) end

---@param soundId number
function ccs.ComAudio:resumeEffect(soundId) end

---@param soundId number
function ccs.ComAudio:stopEffect(soundId) end

function ccs.ComAudio:pauseAllEffects() end

function ccs.ComAudio:resumeAllEffects() end

function ccs.ComAudio:stopAllEffects() end

---@return number
function ccs.ComAudio:getEffectsVolume() end

---@param volume number
function ccs.ComAudio:setEffectsVolume(volume) end

---@param file? string|number
---@param loop? boolean
function ccs.ComAudio:playBackgroundMusic(file, loop) end

---@param releaseData? boolean
function ccs.ComAudio:stopBackgroundMusic(releaseData) end

---@param file? string|number
---@param loop? boolean
---@return number
function ccs.ComAudio:playEffect(file, loop) end

---Base class for the logic of a game object. It is updated in each frame, and can handle input.
---@class ccs.ComController: cc.Component
ccs.ComController = {}

---@return ccs.ComController
function ccs.ComController:create() end

---@return cc.Ref|table
function ccs.ComController:createInstance() end

---The visible part of a game object: a sprite, tile map, particle system, armature or layout. That node is a child of the owner while the component is attached.
---@class ccs.ComRender: cc.Component
ccs.ComRender = {}

---@return cc.Ref|table
function ccs.ComRender:createInstance() end

---@return cc.Node|table
function ccs.ComRender:getNode() end

---@param node cc.Node|nil
function ccs.ComRender:setNode(node) end

---@return ccs.ComRender
function ccs.ComRender:create() end

---@param node cc.Node|nil
---@param name string|number
---@return ccs.ComRender
function ccs.ComRender:create(node, name) end

---Shows a text in a font file, a bitmap font or a system font. The text is laid out when the label is drawn or asked for its size.
---@class cc.Label: cc.SpriteBatchNode
cc.Label = {}

---@return string
function cc.Label:getString() end

---@param text string|number
function cc.Label:setString(text) end

---in UTF-16 units, with the line feeds that wrapping adds
---@return number
function cc.Label:getStringLength() end

---@return number
function cc.Label:getStringNumLines() end

---lays out the text again
function cc.Label:updateContent() end

---The sprite of one letter, which you can move, colour and fade. It loses its own colour and opacity when the colour, the opacity or the text of the label changes. Nil for a line feed, and always with a system font.
---@param index number
---@return cc.Sprite|table
function cc.Label:getLetter(index) end

---@return table
function cc.Label:getTTFConfig() end

---@param config table
---@return boolean
function cc.Label:setTTFConfig(config) end

---@return string
function cc.Label:getBMFontFilePath() end

---@return string
function cc.Label:getSystemFontName() end

---a new name replaces any other font
---@param fontName string|number
function cc.Label:setSystemFontName(fontName) end

---@return number
function cc.Label:getSystemFontSize() end

---a new size replaces any other font with the system font
---@param fontSize number
function cc.Label:setSystemFontSize(fontSize) end

---unlike setSystemFontSize, keeps a font file
---@param fontSize number
function cc.Label:setCCBFontSize(fontSize) end

---@return {width: number, height: number}
function cc.Label:getDimensions() end

---@param width number
---@param height number
function cc.Label:setDimensions(width, height) end

---@return number
function cc.Label:getWidth() end

---@param width number
function cc.Label:setWidth(width) end

---@return number
function cc.Label:getHeight() end

---@param height number
function cc.Label:setHeight(height) end

---@return number
function cc.Label:getMaxLineWidth() end

---in points; ignored for system fonts, and if the label has a width
---@param maxLineWidth number
function cc.Label:setMaxLineWidth(maxLineWidth) end

---@param breakWithoutSpace boolean
function cc.Label:setLineBreakWithoutSpace(breakWithoutSpace) end

---@return number # 0 left, 1 center, 2 right
function cc.Label:getHorizontalAlignment() end

---@param hAlignment number # 0 left, 1 center, 2 right
function cc.Label:setHorizontalAlignment(hAlignment) end

---@return number # 0 top, 1 center, 2 bottom
function cc.Label:getVerticalAlignment() end

---@param vAlignment number # 0 top, 1 center, 2 bottom
function cc.Label:setVerticalAlignment(vAlignment) end

---@return number # 0 left, 1 center, 2 right
function cc.Label:getTextAlignment() end

---@return boolean
function cc.Label:isClipMarginEnabled() end

---With a font file, removes the free space above the first line's letters and below the last line's.
---@param enabled boolean
function cc.Label:setClipMarginEnabled(enabled) end

---in pixels; 0 for a system font
---@return number
function cc.Label:getCommonLineHeight() end

---@return {r: number, g: number, b: number, a: number}
function cc.Label:getTextColor() end

---@param color {r: number, g: number, b: number, a: number}
function cc.Label:setTextColor(color) end

---only if the font is a distance field
---@param color {r: number, g: number, b: number, a: number}
function cc.Label:enableGlow(color) end

function cc.Label:disableEffect() end

---Sets the shader for texts in system fonts; nil for the default.
---@param programState cc.GLProgramState|nil
function cc.Label:setTextSpriteShader(programState) end

---@return any
function cc.Label:getFontAtlas() end

---@param hAlignment number # 0 left, 1 center, 2 right
---@param vAlignment? number # 0 top, 1 center, 2 bottom
function cc.Label:setAlignment(hAlignment, vAlignment) end

---@param bmFontFile string|number
---@param imageOffset? {x: number, y: number}
---@return boolean
function cc.Label:setBMFontFilePath(bmFontFile, imageOffset) end

---@param plistFile string|number
---@return boolean
function cc.Label:setCharMap(plistFile) end

---@param texture cc.Texture2D|nil
---@param itemWidth number
---@param itemHeight number
---@param startCharMap number
---@return boolean
function cc.Label:setCharMap(texture, itemWidth, itemHeight, startCharMap) end

---@param charMapFile string|number
---@param itemWidth number
---@param itemHeight number
---@param startCharMap number
---@return boolean
function cc.Label:setCharMap(charMapFile, itemWidth, itemHeight, startCharMap) end

---The offset is multiplied by the content scale factor. The blur radius has no effect.
---@param color? {r: number, g: number, b: number, a: number}
---@param offset? {width: number, height: number}
---@param blurRadius? number
function cc.Label:enableShadow(color, offset, blurRadius) end

---a size below 1 changes only the colour
---@param color {r: number, g: number, b: number, a: number}
---@param outlineSize? number
function cc.Label:enableOutline(color, outlineSize) end

---@return cc.Label
function cc.Label:create() end

---`fontName` is a font file of the game or a system font.
---@param text string|number
---@param fontName string|number
---@param fontSize number
---@param dimensions? {width: number, height: number}
---@param hAlignment? number # 0 left, 1 center, 2 right
---@param vAlignment? number # 0 top, 1 center, 2 bottom
---@return cc.Label
function cc.Label:create(text, fontName, fontSize, dimensions, hAlignment, vAlignment) end

---@param config table
---@param text string|number
---@param alignment? number # 0 left, 1 center, 2 right
---@param maxLineWidth? number
---@return cc.Label
function cc.Label:createWithTTF(config, text, alignment, maxLineWidth) end

---@param text string|number
---@param fontFile string|number
---@param fontSize number
---@param dimensions? {width: number, height: number}
---@param hAlignment? number # 0 left, 1 center, 2 right
---@param vAlignment? number # 0 top, 1 center, 2 bottom
---@return cc.Label
function cc.Label:createWithTTF(text, fontFile, fontSize, dimensions, hAlignment, vAlignment) end

---@param text string|number
---@param fontName string|number
---@param fontSize number
---@param dimensions? {width: number, height: number}
---@param hAlignment? number # 0 left, 1 center, 2 right
---@param vAlignment? number # 0 top, 1 center, 2 bottom
---@return cc.Label
function cc.Label:createWithSystemFont(text, fontName, fontSize, dimensions, hAlignment, vAlignment) end

---`alignment` aligns the lines with each other, also if there is a `maxLineWidth`. To align the text in a box, call `setDimensions`.
---@param bmFontFile string|number
---@param text string|number
---@param alignment? number # 0 left, 1 center, 2 right
---@param maxLineWidth? number
---@param imageOffset? {x: number, y: number}
---@return cc.Label
function cc.Label:createWithBMFont(bmFontFile, text, alignment, maxLineWidth, imageOffset) end

---@param plistFile string|number
---@return cc.Label
function cc.Label:createWithCharMap(plistFile) end

---@param texture cc.Texture2D
---@param itemWidth number
---@param itemHeight number
---@param startCharMap number
---@return cc.Label
function cc.Label:createWithCharMap(texture, itemWidth, itemHeight, startCharMap) end

---@param charMapFile string|number
---@param itemWidth number
---@param itemHeight number
---@param startCharMap number
---@return cc.Label
function cc.Label:createWithCharMap(charMapFile, itemWidth, itemHeight, startCharMap) end

---Shows a text with letters from a texture that is a grid of equal cells. Each byte of the text is a letter.
---@class cc.LabelAtlas: cc.AtlasNode
cc.LabelAtlas = {}

---@return string
function cc.LabelAtlas:getString() end

---@param text string|number
function cc.LabelAtlas:setString(text) end

function cc.LabelAtlas:updateAtlasValues() end

---@param text string|number
---@param plistFile string|number
---@return boolean
function cc.LabelAtlas:initWithString(text, plistFile) end

---@param text string|number
---@param charMapFile string|number
---@param itemWidth number
---@param itemHeight number
---@param startCharMap number
---@return boolean
function cc.LabelAtlas:initWithString(text, charMapFile, itemWidth, itemHeight, startCharMap) end

---@param text string|number
---@param texture cc.Texture2D
---@param itemWidth number
---@param itemHeight number
---@param startCharMap number
---@return boolean
function cc.LabelAtlas:initWithString(text, texture, itemWidth, itemHeight, startCharMap) end

---@return cc.LabelAtlas
function cc.LabelAtlas:_create() end

---@param text string|number
---@param plistFile string|number
---@return cc.LabelAtlas
function cc.LabelAtlas:_create(text, plistFile) end

---@param text string|number
---@param charMapFile string|number
---@param itemWidth number
---@param itemHeight number
---@param startCharMap number
---@return cc.LabelAtlas
function cc.LabelAtlas:_create(text, charMapFile, itemWidth, itemHeight, startCharMap) end

---An older label for bitmap fonts. Label can do the same.
---@class cc.LabelBMFont: cc.Node
cc.LabelBMFont = {}

---@return string
function cc.LabelBMFont:getString() end

---@param text string|number
function cc.LabelBMFont:setString(text) end

---@return string
function cc.LabelBMFont:getFntFile() end

---@param width number
function cc.LabelBMFont:setWidth(width) end

---@param alignment number # 0 left, 1 center, 2 right
function cc.LabelBMFont:setAlignment(alignment) end

---@param breakWithoutSpace boolean
function cc.LabelBMFont:setLineBreakWithoutSpace(breakWithoutSpace) end

---@param index number
---@return cc.Sprite|table
function cc.LabelBMFont:getLetter(index) end

---@return boolean
function cc.LabelBMFont:isOpacityModifyRGB() end

---@param modify boolean
function cc.LabelBMFont:setOpacityModifyRGB(modify) end

---@return {src: number, dst: number}
function cc.LabelBMFont:getBlendFunc() end

---@param blendFunc {src: number, dst: number}
function cc.LabelBMFont:setBlendFunc(blendFunc) end

---@param fntFile string|number
---@param imageOffset? {x: number, y: number}
function cc.LabelBMFont:setFntFile(fntFile, imageOffset) end

---@param text string|number
---@param fntFile string|number
---@param width? number
---@param alignment? number # 0 left, 1 center, 2 right
---@param imageOffset? {x: number, y: number}
---@return boolean
function cc.LabelBMFont:initWithString(text, fntFile, width, alignment, imageOffset) end

---@return cc.LabelBMFont
function cc.LabelBMFont:create() end

---@param text string|number
---@param fntFile string|number
---@param width? number
---@param alignment? number # 0 left, 1 center, 2 right
---@param imageOffset? {x: number, y: number}
---@return cc.LabelBMFont
function cc.LabelBMFont:create(text, fntFile, width, alignment, imageOffset) end

---@return cc.LabelBMFont
function cc.LabelBMFont:new() end

---An older label for system fonts. Label can do the same.
---@class cc.LabelTTF: cc.Node
cc.LabelTTF = {}

---@return string
function cc.LabelTTF:getString() end

---@param text string|number
function cc.LabelTTF:setString(text) end

---@return string
function cc.LabelTTF:getFontName() end

---@param fontName string|number
function cc.LabelTTF:setFontName(fontName) end

---@return number
function cc.LabelTTF:getFontSize() end

---@param fontSize number
function cc.LabelTTF:setFontSize(fontSize) end

---@return {width: number, height: number}
function cc.LabelTTF:getDimensions() end

---@param size {width: number, height: number}
function cc.LabelTTF:setDimensions(size) end

---@return number # 0 left, 1 center, 2 right
function cc.LabelTTF:getHorizontalAlignment() end

---@param alignment number # 0 left, 1 center, 2 right
function cc.LabelTTF:setHorizontalAlignment(alignment) end

---@return number # 0 top, 1 center, 2 bottom
function cc.LabelTTF:getVerticalAlignment() end

---@param alignment number # 0 top, 1 center, 2 bottom
function cc.LabelTTF:setVerticalAlignment(alignment) end

---@param flippedX boolean
function cc.LabelTTF:setFlippedX(flippedX) end

---@param flippedY boolean
function cc.LabelTTF:setFlippedY(flippedY) end

---@return table
function cc.LabelTTF:getTextDefinition() end

---@param definition table
function cc.LabelTTF:setTextDefinition(definition) end

---@param text string|number
---@param definition table
---@return boolean
function cc.LabelTTF:initWithStringAndTextDefinition(text, definition) end

---@param text string|number
---@param definition table
---@return cc.LabelTTF
function cc.LabelTTF:createWithFontDefinition(text, definition) end

---@return {src: number, dst: number}
function cc.LabelTTF:getBlendFunc() end

---@param blendFunc {src: number, dst: number}
function cc.LabelTTF:setBlendFunc(blendFunc) end

---`blur` and `updateTexture` have no effect.
---@param offset {width: number, height: number}
---@param opacity number
---@param blur number
---@param updateTexture? boolean
function cc.LabelTTF:enableShadow(offset, opacity, blur, updateTexture) end

---@param color {r: number, g: number, b: number}
---@param size number
---@param arg3? boolean
function cc.LabelTTF:enableStroke(color, size, arg3) end

---@param color {r: number, g: number, b: number}
---@param arg2? boolean
function cc.LabelTTF:setFontFillColor(color, arg2) end

---@param arg1? boolean
function cc.LabelTTF:disableShadow(arg1) end

---@param arg1? boolean
function cc.LabelTTF:disableStroke(arg1) end

---@param text string|number
---@param fontName string|number
---@param fontSize number
---@param dimensions? {width: number, height: number}
---@param hAlignment? number # 0 left, 1 center, 2 right
---@param vAlignment? number # 0 top, 1 center, 2 bottom
---@return boolean
function cc.LabelTTF:initWithString(text, fontName, fontSize, dimensions, hAlignment, vAlignment) end

---@return cc.LabelTTF
function cc.LabelTTF:create() end

---@param text string|number
---@param fontName string|number
---@param fontSize number
---@param dimensions? {width: number, height: number}
---@param hAlignment? number # 0 left, 1 center, 2 right
---@param vAlignment? number # 0 top, 1 center, 2 bottom
---@return cc.LabelTTF
function cc.LabelTTF:create(text, fontName, fontSize, dimensions, hAlignment, vAlignment) end

---@return cc.LabelTTF
function cc.LabelTTF:new() end

---An image in the memory of the GPU.
---@class cc.Texture2D: cc.Ref
cc.Texture2D = {}

---@param data string|number
---@param x number
---@param y number
---@param width number
---@param height number
---@return boolean
function cc.Texture2D:updateWithData(data, x, y, width, height) end

---@param point {x: number, y: number}
function cc.Texture2D:drawAtPoint(point) end

---@param rect {x: number, y: number, width: number, height: number}
function cc.Texture2D:drawInRect(rect) end

---nearest-neighbour filter: hard pixels
function cc.Texture2D:setAliasTexParameters() end

---linear filter: smooth
function cc.Texture2D:setAntiAliasTexParameters() end

function cc.Texture2D:generateMipmap() end

---@return number
function cc.Texture2D:getName() end

---@return table
function cc.Texture2D:getExtraTexNames() end

---@return number
function cc.Texture2D:getExtraTexNum() end

---@return boolean
function cc.Texture2D:isMultiTexture() end

---@return number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
function cc.Texture2D:getPixelFormat() end

---@return number
function cc.Texture2D:getPixelsWide() end

---@return number
function cc.Texture2D:getPixelsHigh() end

---in points
---@return {width: number, height: number}
function cc.Texture2D:getContentSize() end

---@return {width: number, height: number}
function cc.Texture2D:getContentSizeInPixels() end

---@return number
function cc.Texture2D:getMaxS() end

---@param maxS number
function cc.Texture2D:setMaxS(maxS) end

---@return number
function cc.Texture2D:getMaxT() end

---@param maxT number
function cc.Texture2D:setMaxT(maxT) end

---for drawAtPoint and drawInRect
---@return cc.GLProgram|table
function cc.Texture2D:getGLProgram() end

---for drawAtPoint and drawInRect
---@param program cc.GLProgram|nil
function cc.Texture2D:setGLProgram(program) end

---@return boolean
function cc.Texture2D:hasPremultipliedAlpha() end

---@return boolean
function cc.Texture2D:hasMipmaps() end

---nil for a format without a name
---@return string
function cc.Texture2D:getStringForFormat() end

---@return string
function cc.Texture2D:getDescription() end

---@param format number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
function cc.Texture2D:setDefaultAlphaPixelFormat(format) end

---@return number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
function cc.Texture2D:getDefaultAlphaPixelFormat() end

---@param havePremultipliedAlpha boolean
function cc.Texture2D:PVRImagesHavePremultipliedAlpha(havePremultipliedAlpha) end

---@param format? number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
---@return number
function cc.Texture2D:getBitsPerPixelForFormat(format) end

----1: the default format
---@param image cc.Image
---@param format? number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
---@return boolean
function cc.Texture2D:initWithImage(image, format) end

---@param text string|number
---@param definition table
---@return boolean
function cc.Texture2D:initWithString(text, definition) end

---@param text string|number
---@param fontName string|number
---@param fontSize number
---@param dimensions? {width: number, height: number}
---@param hAlignment? number # 0 left, 1 center, 2 right
---@param vAlignment? number # 0 top, 1 center, 2 bottom
---@return boolean
function cc.Texture2D:initWithString(text, fontName, fontSize, dimensions, hAlignment, vAlignment) end

---@param data string|number
---@param length any
---@return boolean
function cc.Texture2D:initWithTex0Data(data, length) end

---has no effect
---@param data string|number
---@param length any
---@return boolean
function cc.Texture2D:initWithKTXData(data, length) end

---has no effect
---@param mipmaps any
---@param count any
---@param format number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
---@param width number
---@param height number
---@return boolean
function cc.Texture2D:initWithMipmaps(mipmaps, count, format, width, height) end

---@param minFilter number
---@param magFilter number
---@param wrapS number
---@param wrapT number
function cc.Texture2D:setTexParameters(minFilter, magFilter, wrapS, wrapT) end

---@return cc.Texture2D
function cc.Texture2D:new() end

---Keeps one texture for each image file, which all nodes share.
---@class cc.TextureCache: cc.Ref
cc.TextureCache = {}

---@param key string|number
---@return cc.Texture2D
function cc.TextureCache:getTextureForKey(key) end

---@param fileName string|number
---@return boolean
function cc.TextureCache:reloadTexture(fileName) end

---@param texture cc.Texture2D
function cc.TextureCache:removeTexture(texture) end

---the extension may be missing for .png, .pvr and .pkm
---@param key string|number
function cc.TextureCache:removeTextureForKey(key) end

function cc.TextureCache:removeAllTextures() end

function cc.TextureCache:removeUnusedTextures() end

---@return string
function cc.TextureCache:getCachedTextureInfo() end

---@return string
function cc.TextureCache:getDescription() end

---@param platform number
function cc.TextureCache:setSimulatePlatform(platform) end

---ends its threads; pending callbacks are not called
function cc.TextureCache:waitForQuit() end

---nil if the image can't be loaded
---@param path string|number
---@return cc.Texture2D
function cc.TextureCache:addImage(path) end

---@param image cc.Image
---@param key string|number
---@return cc.Texture2D
function cc.TextureCache:addImage(image, key) end

---@param path string|number
---@param loaded function
function cc.TextureCache:addImageAsync(path, loaded) end

---@return cc.TextureCache
function cc.TextureCache:new() end

---An image in main memory, with mipmap levels if its file has them. It doesn't use OpenGL.
---@class cc.Image: cc.Ref
cc.Image = {}

---@param path string|number
---@return boolean
function cc.Image:initWithImageFile(path) end

---@return number
function cc.Image:getWidth() end

---@return number
function cc.Image:getHeight() end

---@return number # 0 jpg, 1 png, 2 tiff, 3 webp, 4 pvr, 5 etc, 7 s3tc, 8 atitc, 9 tga, 11 tex0, 12 unknown
function cc.Image:getFileType() end

---@return number # -1 none, 0 auto, 1 bgra8888, 2 rgba8888, 3 rgb888, 4 rgb565, 5 a8, 6 i8, 7 ai88, 8 rgba4444, 9 rgb5a1, 10 pvrtc4, 11 pvrtc4a, 12 pvrtc2, 13 pvrtc2a, 14 etc1 atlas alpha, 15 ktxa, 16 etc, 17 s3tc dxt1, 18 s3tc dxt3, 19 s3tc dxt5, 20 atc rgb, 21 atc explicit alpha, 22 atc interpolated alpha
function cc.Image:getRenderFormat() end

---@return number
function cc.Image:getBitPerPixel() end

---0 or 1 if the image has no smaller levels
---@return number
function cc.Image:getNumberOfMipmaps() end

---@return boolean
function cc.Image:hasAlpha() end

---@return boolean
function cc.Image:isCompressed() end

---False if the file doesn't say whether it is premultiplied.
---@return boolean
function cc.Image:hasPremultipliedAlpha() end

---@return boolean
function cc.Image:isPremultipliedAlpha() end

---Writes a PNG file if the name has ".png" in it, otherwise a JPEG file. Only a PNG file can keep the alpha.
---@param filename string|number
---@param isToRGB? boolean
---@return boolean
function cc.Image:saveToFile(filename, isToRGB) end

---@return cc.Image
function cc.Image:new() end

---An object layer of a map: positions and shapes that its author has marked, such as the start of the player.
---@class cc.TMXObjectGroup: cc.Ref
cc.TMXObjectGroup = {}

---@return string
function cc.TMXObjectGroup:getGroupName() end

---@param groupName string|number
function cc.TMXObjectGroup:setGroupName(groupName) end

---in pixels
---@return {x: number, y: number}
function cc.TMXObjectGroup:getPositionOffset() end

---in pixels
---@param offset {x: number, y: number}
function cc.TMXObjectGroup:setPositionOffset(offset) end

---@return table
function cc.TMXObjectGroup:getProperties() end

---@param properties table
function cc.TMXObjectGroup:setProperties(properties) end

---nil if there is no such property
---@param propertyName string|number
---@return any
function cc.TMXObjectGroup:getProperty(propertyName) end

---@return table
function cc.TMXObjectGroup:getObjects() end

---@param objects table
function cc.TMXObjectGroup:setObjects(objects) end

---The first object with this name; empty if there is none.
---@param objectName string|number
---@return table
function cc.TMXObjectGroup:getObject(objectName) end

---@return cc.TMXObjectGroup
function cc.TMXObjectGroup:new() end

---A tile layer, as read from the map file.
---@class cc.TMXLayerInfo: cc.Ref
cc.TMXLayerInfo = {}

---@return table
function cc.TMXLayerInfo:getProperties() end

---@param properties table
function cc.TMXLayerInfo:setProperties(properties) end

---@return cc.TMXLayerInfo
function cc.TMXLayerInfo:new() end

---A set of tiles in one image. Sizes are in pixels.
---@class cc.TMXTilesetInfo: cc.Ref
cc.TMXTilesetInfo = {}

---The rectangle of a tile in the image. Empty if the image has no such tile, or if its size isn't known yet.
---@param gid number
---@return {x: number, y: number, width: number, height: number}
function cc.TMXTilesetInfo:getRectForGID(gid) end

---@return cc.TMXTilesetInfo
function cc.TMXTilesetInfo:new() end

---The content of a map file.
---@class cc.TMXMapInfo
cc.TMXMapInfo = {}

---@param tmxFile string|number
---@return cc.TMXMapInfo
function cc.TMXMapInfo:create(tmxFile) end

---@param tmxString string|number
---@param resourcePath string|number
---@return cc.TMXMapInfo
function cc.TMXMapInfo:createWithXML(tmxString, resourcePath) end

---@param tmxFile string|number
---@return boolean
function cc.TMXMapInfo:initWithTMXFile(tmxFile) end

---`resourcePath` is the folder of the map's images.
---@param tmxString string|number
---@param resourcePath string|number
---@return boolean
function cc.TMXMapInfo:initWithXML(tmxString, resourcePath) end

---adds layers and tilesets to the existing ones
---@param xmlFilename string|number
---@return boolean
function cc.TMXMapInfo:parseXMLFile(xmlFilename) end

---@param xmlString string|number
---@return boolean
function cc.TMXMapInfo:parseXMLString(xmlString) end

---@return number
function cc.TMXMapInfo:getOrientation() end

---@param orientation number
function cc.TMXMapInfo:setOrientation(orientation) end

---in tiles
---@return {width: number, height: number}
function cc.TMXMapInfo:getMapSize() end

---in tiles
---@param mapSize {width: number, height: number}
function cc.TMXMapInfo:setMapSize(mapSize) end

---in pixels
---@return {width: number, height: number}
function cc.TMXMapInfo:getTileSize() end

---in pixels
---@param tileSize {width: number, height: number}
function cc.TMXMapInfo:setTileSize(tileSize) end

---@return cc.TMXLayerInfo[]
function cc.TMXMapInfo:getLayers() end

---@param layers cc.TMXLayerInfo[]
function cc.TMXMapInfo:setLayers(layers) end

---@return cc.TMXTilesetInfo[]
function cc.TMXMapInfo:getTilesets() end

---@param tilesets cc.TMXTilesetInfo[]
function cc.TMXMapInfo:setTilesets(tilesets) end

---@return cc.TMXObjectGroup[]
function cc.TMXMapInfo:getObjectGroups() end

---@param groups cc.TMXObjectGroup[]
function cc.TMXMapInfo:setObjectGroups(groups) end

---@return table
function cc.TMXMapInfo:getProperties() end

---@param properties table
function cc.TMXMapInfo:setProperties(properties) end

---properties of tiles, by their gid
---@return table
function cc.TMXMapInfo:getTileProperties() end

---properties of tiles, by their gid
---@param tileProperties table
function cc.TMXMapInfo:setTileProperties(tileProperties) end

---the full path; empty for a map from a string
---@return string
function cc.TMXMapInfo:getTMXFileName() end

---the full path; empty for a map from a string
---@param fileName string|number
function cc.TMXMapInfo:setTMXFileName(fileName) end

---@return number
function cc.TMXMapInfo:getParentElement() end

---@param element number
function cc.TMXMapInfo:setParentElement(element) end

---@return number
function cc.TMXMapInfo:getParentGID() end

---@param gid number
function cc.TMXMapInfo:setParentGID(gid) end

---@return number
function cc.TMXMapInfo:getLayerAttribs() end

---@param layerAttribs number
function cc.TMXMapInfo:setLayerAttribs(layerAttribs) end

---@return boolean
function cc.TMXMapInfo:isStoringCharacters() end

---@param storingCharacters boolean
function cc.TMXMapInfo:setStoringCharacters(storingCharacters) end

---@return string
function cc.TMXMapInfo:getCurrentString() end

---@param currentString string|number
function cc.TMXMapInfo:setCurrentString(currentString) end

---@return cc.TMXMapInfo
function cc.TMXMapInfo:new() end

---One layer of a tile map. It draws only visible cells, so maps can have any size, and creates a sprite for a tile only in `getTileAt`. Coordinates are in tiles, from the upper left corner. Outside of the layer there are no tiles.
---@class cc.TMXLayer: cc.SpriteBatchNode
cc.TMXLayer = {}

---@param tilesetInfo cc.TMXTilesetInfo
---@param layerInfo cc.TMXLayerInfo
---@param mapInfo cc.TMXMapInfo
---@return cc.TMXLayer
function cc.TMXLayer:create(tilesetInfo, layerInfo, mapInfo) end

---@param tilesetInfo cc.TMXTilesetInfo
---@param layerInfo cc.TMXLayerInfo
---@param mapInfo cc.TMXMapInfo
---@return boolean
function cc.TMXLayer:initWithTilesetInfo(tilesetInfo, layerInfo, mapInfo) end

---call this before the layer is shown
function cc.TMXLayer:setupTiles() end

---the tiles can't be read or changed any more, but are still shown
function cc.TMXLayer:releaseMap() end

---Creates a sprite for the tile, as a child; removing the sprite removes the tile.
---@param tileCoordinate {x: number, y: number}
---@return cc.Sprite|table
function cc.TMXLayer:getTileAt(tileCoordinate) end

---@param tileCoordinate {x: number, y: number}
function cc.TMXLayer:removeTileAt(tileCoordinate) end

---of the lower left corner of the tile
---@param tileCoordinate {x: number, y: number}
---@return {x: number, y: number}
function cc.TMXLayer:getPositionAt(tileCoordinate) end

---nil if there is no such property
---@param propertyName string|number
---@return any
function cc.TMXLayer:getProperty(propertyName) end

---@return string
function cc.TMXLayer:getLayerName() end

---@param layerName string|number
function cc.TMXLayer:setLayerName(layerName) end

---in tiles
---@return {width: number, height: number}
function cc.TMXLayer:getLayerSize() end

---in tiles
---@param layerSize {width: number, height: number}
function cc.TMXLayer:setLayerSize(layerSize) end

---in pixels
---@return {width: number, height: number}
function cc.TMXLayer:getMapTileSize() end

---in pixels
---@param mapTileSize {width: number, height: number}
function cc.TMXLayer:setMapTileSize(mapTileSize) end

---@return cc.TMXTilesetInfo
function cc.TMXLayer:getTileSet() end

---@param tileSet cc.TMXTilesetInfo|nil
function cc.TMXLayer:setTileSet(tileSet) end

---@return number
function cc.TMXLayer:getLayerOrientation() end

---@param layerOrientation number
function cc.TMXLayer:setLayerOrientation(layerOrientation) end

---@return table
function cc.TMXLayer:getProperties() end

---@param properties table
function cc.TMXLayer:setProperties(properties) end

---@param gid number
---@param tileCoordinate {x: number, y: number}
---@param flags? number
function cc.TMXLayer:setTileGID(gid, tileCoordinate, flags) end

---0 if there is no tile.
---@param tileCoordinate {x: number, y: number}
---@return number
function cc.TMXLayer:getTileGIDAt(tileCoordinate) end

---0 if there is no tile.
---@param tileCoordinate {x: number, y: number}
---@param flags any
---@return number, number
function cc.TMXLayer:getTileGIDAt(tileCoordinate, flags) end

---has no effect
---@param ... any
function cc.TMXLayer:setTiles(...) end

---has no effect
---@param ... any
function cc.TMXLayer:appendChild(...) end

---has no effect
---@param ... any
function cc.TMXLayer:addSpriteWithoutQuad(...) end

---has no effect
---@param ... any
function cc.TMXLayer:insertQuadFromSprite(...) end

---@return cc.TMXLayer
function cc.TMXLayer:new() end

---Shows a tile map from a TMX file, with a child for each visible layer. Each layer shows only the tiles of a single tileset: the last one that it uses.
---@class cc.TMXTiledMap: cc.Node
cc.TMXTiledMap = {}

---@param tmxFile string|number
---@return cc.TMXTiledMap
function cc.TMXTiledMap:create(tmxFile) end

---@param tmxString string|number
---@param resourcePath string|number
---@return cc.TMXTiledMap
function cc.TMXTiledMap:createWithXML(tmxString, resourcePath) end

---nil if the map has no such layer, or hides it
---@param layerName string|number
---@return cc.TMXLayer
function cc.TMXTiledMap:getLayer(layerName) end

---@param groupName string|number
---@return cc.TMXObjectGroup
function cc.TMXTiledMap:getObjectGroup(groupName) end

---nil if there is no such property
---@param propertyName string|number
---@return any
function cc.TMXTiledMap:getProperty(propertyName) end

---nil if the tile has no properties
---@param gid number
---@return any
function cc.TMXTiledMap:getPropertiesForGID(gid) end

---in tiles
---@return {width: number, height: number}
function cc.TMXTiledMap:getMapSize() end

---in tiles
---@param mapSize {width: number, height: number}
function cc.TMXTiledMap:setMapSize(mapSize) end

---in pixels
---@return {width: number, height: number}
function cc.TMXTiledMap:getTileSize() end

---in pixels
---@param tileSize {width: number, height: number}
function cc.TMXTiledMap:setTileSize(tileSize) end

---@return number
function cc.TMXTiledMap:getMapOrientation() end

---@param mapOrientation number
function cc.TMXTiledMap:setMapOrientation(mapOrientation) end

---@return cc.TMXObjectGroup[]
function cc.TMXTiledMap:getObjectGroups() end

---@param groups cc.TMXObjectGroup[]
function cc.TMXTiledMap:setObjectGroups(groups) end

---@return table
function cc.TMXTiledMap:getProperties() end

---@param properties table
function cc.TMXTiledMap:setProperties(properties) end

---A tile map from a TGA image. The red value of a pixel is the number of the tile at its position; 0 means no tile. Positions are in tiles, from the lower left corner.
---@class cc.TileMapAtlas: cc.AtlasNode
cc.TileMapAtlas = {}

---@param tile string|number
---@param mapFile string|number
---@param tileWidth number
---@param tileHeight number
---@return cc.TileMapAtlas
function cc.TileMapAtlas:create(tile, mapFile, tileWidth, tileHeight) end

---@param tile string|number
---@param mapFile string|number
---@param tileWidth number
---@param tileHeight number
---@return boolean
function cc.TileMapAtlas:initWithTileFile(tile, mapFile, tileWidth, tileHeight) end

---the map can't be read or changed any more, but is still shown
function cc.TileMapAtlas:releaseMap() end

---black outside of the map
---@param position {x: number, y: number}
---@return {r: number, g: number, b: number}
function cc.TileMapAtlas:getTileAt(position) end

---has an effect only where there is a tile
---@param tile {r: number, g: number, b: number}
---@param position {x: number, y: number}
function cc.TileMapAtlas:setTile(tile, position) end

---has no effect
---@param ... any
function cc.TileMapAtlas:setTGAInfo(...) end

---@return cc.TileMapAtlas
function cc.TileMapAtlas:new() end

---Replaces the running scene by another one. Derived classes animate this. A transition is a scene itself that draws both scenes. The new scene enters when the transition starts, and the old one exits when it ends. Meanwhile, all input of the player is ignored, but the new scene gets the game's own events.
---@class cc.TransitionScene: cc.Scene
cc.TransitionScene = {}

---Nil if `scene` is nil or already running.
---@param duration number
---@param scene cc.Scene
---@return cc.TransitionScene
function cc.TransitionScene:create(duration, scene) end

---ends the transition early: from the next frame on, the new scene runs alone
function cc.TransitionScene:finish() end

---draws only the new scene
function cc.TransitionScene:hideOutShowIn() end

---Interface of transitions whose actions can have another easing.
---@class cc.TransitionEaseScene
cc.TransitionEaseScene = {}

---Returns nothing if the transition has no easing of its own.
---@param action cc.ActionInterval
---@return cc.ActionInterval|table
function cc.TransitionEaseScene:easeActionWithAction(action) end

---The new scene moves over the old one.
---@class cc.TransitionMoveInL: cc.TransitionScene
cc.TransitionMoveInL = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionMoveInL
function cc.TransitionMoveInL:create(duration, scene) end

---@return cc.ActionInterval|table
function cc.TransitionMoveInL:action() end

---@param action cc.ActionInterval
---@return cc.ActionInterval|table
function cc.TransitionMoveInL:easeActionWithAction(action) end

---@class cc.TransitionMoveInR: cc.TransitionMoveInL
cc.TransitionMoveInR = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionMoveInR
function cc.TransitionMoveInR:create(duration, scene) end

---@class cc.TransitionMoveInT: cc.TransitionMoveInL
cc.TransitionMoveInT = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionMoveInT
function cc.TransitionMoveInT:create(duration, scene) end

---@class cc.TransitionMoveInB: cc.TransitionMoveInL
cc.TransitionMoveInB = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionMoveInB
function cc.TransitionMoveInB:create(duration, scene) end

---The new scene pushes the old one out.
---@class cc.TransitionSlideInL: cc.TransitionScene
cc.TransitionSlideInL = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionSlideInL
function cc.TransitionSlideInL:create(duration, scene) end

---@return cc.ActionInterval|table
function cc.TransitionSlideInL:action() end

---@param action cc.ActionInterval
---@return cc.ActionInterval|table
function cc.TransitionSlideInL:easeActionWithAction(action) end

---@class cc.TransitionSlideInR: cc.TransitionSlideInL
cc.TransitionSlideInR = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionSlideInR
function cc.TransitionSlideInR:create(duration, scene) end

---@return cc.ActionInterval|table
function cc.TransitionSlideInR:action() end

---@class cc.TransitionSlideInT: cc.TransitionSlideInL
cc.TransitionSlideInT = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionSlideInT
function cc.TransitionSlideInT:create(duration, scene) end

---@return cc.ActionInterval|table
function cc.TransitionSlideInT:action() end

---@class cc.TransitionSlideInB: cc.TransitionSlideInL
cc.TransitionSlideInB = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionSlideInB
function cc.TransitionSlideInB:create(duration, scene) end

---@return cc.ActionInterval|table
function cc.TransitionSlideInB:action() end

---The old scene shrinks while the new one grows beside it.
---@class cc.TransitionShrinkGrow: cc.TransitionScene
cc.TransitionShrinkGrow = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionShrinkGrow
function cc.TransitionShrinkGrow:create(duration, scene) end

---@param action cc.ActionInterval
---@return cc.ActionInterval|table
function cc.TransitionShrinkGrow:easeActionWithAction(action) end

---The old scene spins away, then the new one spins in.
---@class cc.TransitionRotoZoom: cc.TransitionScene
cc.TransitionRotoZoom = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionRotoZoom
function cc.TransitionRotoZoom:create(duration, scene) end

---The old scene shrinks and hops out, then the new one hops in and grows.
---@class cc.TransitionJumpZoom: cc.TransitionScene
cc.TransitionJumpZoom = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionJumpZoom
function cc.TransitionJumpZoom:create(duration, scene) end

---The old scene fades into a colour, and the new one out of it.
---@class cc.TransitionFade: cc.TransitionScene
cc.TransitionFade = {}

---@param duration number
---@param scene cc.Scene
---@param color? {r: number, g: number, b: number}
---@return cc.TransitionFade
function cc.TransitionFade:create(duration, scene, color) end

---Base class of transitions with a direction: from the left or the top, or from the opposite side.
---@class cc.TransitionSceneOriented: cc.TransitionScene
cc.TransitionSceneOriented = {}

---@param duration number
---@param scene cc.Scene
---@param orientation number # 0 leftOrTop, 1 rightOrBottom
---@return cc.TransitionSceneOriented
function cc.TransitionSceneOriented:create(duration, scene, orientation) end

---@class cc.TransitionFlipX: cc.TransitionSceneOriented
cc.TransitionFlipX = {}

---@param duration number
---@param scene cc.Scene
---@param orientation? number # 0 leftOrTop, 1 rightOrBottom
---@return cc.TransitionFlipX
function cc.TransitionFlipX:create(duration, scene, orientation) end

---@class cc.TransitionFlipY: cc.TransitionSceneOriented
cc.TransitionFlipY = {}

---@param duration number
---@param scene cc.Scene
---@param orientation? number # 0 leftOrTop, 1 rightOrBottom
---@return cc.TransitionFlipY
function cc.TransitionFlipY:create(duration, scene, orientation) end

---@class cc.TransitionFlipAngular: cc.TransitionSceneOriented
cc.TransitionFlipAngular = {}

---@param duration number
---@param scene cc.Scene
---@param orientation? number # 0 leftOrTop, 1 rightOrBottom
---@return cc.TransitionFlipAngular
function cc.TransitionFlipAngular:create(duration, scene, orientation) end

---@class cc.TransitionZoomFlipX: cc.TransitionSceneOriented
cc.TransitionZoomFlipX = {}

---@param duration number
---@param scene cc.Scene
---@param orientation? number # 0 leftOrTop, 1 rightOrBottom
---@return cc.TransitionZoomFlipX
function cc.TransitionZoomFlipX:create(duration, scene, orientation) end

---@class cc.TransitionZoomFlipY: cc.TransitionSceneOriented
cc.TransitionZoomFlipY = {}

---@param duration number
---@param scene cc.Scene
---@param orientation? number # 0 leftOrTop, 1 rightOrBottom
---@return cc.TransitionZoomFlipY
function cc.TransitionZoomFlipY:create(duration, scene, orientation) end

---@class cc.TransitionZoomFlipAngular: cc.TransitionSceneOriented
cc.TransitionZoomFlipAngular = {}

---@param duration number
---@param scene cc.Scene
---@param orientation? number # 0 leftOrTop, 1 rightOrBottom
---@return cc.TransitionZoomFlipAngular
function cc.TransitionZoomFlipAngular:create(duration, scene, orientation) end

---@class cc.TransitionTurnOffTiles: cc.TransitionScene
cc.TransitionTurnOffTiles = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionTurnOffTiles
function cc.TransitionTurnOffTiles:create(duration, scene) end

---@param action cc.ActionInterval
---@return cc.ActionInterval|table
function cc.TransitionTurnOffTiles:easeActionWithAction(action) end

---@class cc.TransitionSplitCols: cc.TransitionScene
cc.TransitionSplitCols = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionSplitCols
function cc.TransitionSplitCols:create(duration, scene) end

---@return cc.ActionInterval|table
function cc.TransitionSplitCols:action() end

---@param action cc.ActionInterval
---@return cc.ActionInterval|table
function cc.TransitionSplitCols:easeActionWithAction(action) end

---@class cc.TransitionSplitRows: cc.TransitionSplitCols
cc.TransitionSplitRows = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionSplitRows
function cc.TransitionSplitRows:create(duration, scene) end

---@class cc.TransitionFadeTR: cc.TransitionScene
cc.TransitionFadeTR = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionFadeTR
function cc.TransitionFadeTR:create(duration, scene) end

---@param size {width: number, height: number}
---@return cc.ActionInterval|table
function cc.TransitionFadeTR:actionWithSize(size) end

---@param action cc.ActionInterval
---@return cc.ActionInterval|table
function cc.TransitionFadeTR:easeActionWithAction(action) end

---@class cc.TransitionFadeBL: cc.TransitionFadeTR
cc.TransitionFadeBL = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionFadeBL
function cc.TransitionFadeBL:create(duration, scene) end

---@class cc.TransitionFadeUp: cc.TransitionFadeTR
cc.TransitionFadeUp = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionFadeUp
function cc.TransitionFadeUp:create(duration, scene) end

---@class cc.TransitionFadeDown: cc.TransitionFadeTR
cc.TransitionFadeDown = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionFadeDown
function cc.TransitionFadeDown:create(duration, scene) end

---Turns the old scene over like a page. If `backwards` is true, the new scene is turned back over the old one instead.
---@class cc.TransitionPageTurn: cc.TransitionScene
cc.TransitionPageTurn = {}

---@param duration number
---@param scene cc.Scene
---@param backwards boolean
---@return cc.TransitionPageTurn
function cc.TransitionPageTurn:create(duration, scene, backwards) end

---@param duration number
---@param scene cc.Scene
---@param backwards boolean
---@return boolean
function cc.TransitionPageTurn:initWithDuration(duration, scene, backwards) end

---@param size {width: number, height: number}
---@return cc.ActionInterval|table
function cc.TransitionPageTurn:actionWithSize(size) end

---@return cc.TransitionPageTurn
function cc.TransitionPageTurn:new() end

---@class cc.TransitionCrossFade: cc.TransitionScene
cc.TransitionCrossFade = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionCrossFade
function cc.TransitionCrossFade:create(duration, scene) end

---Uncovers the new scene counter-clockwise, like the hand of a clock that runs backwards.
---@class cc.TransitionProgress: cc.TransitionScene
cc.TransitionProgress = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionProgress
function cc.TransitionProgress:create(duration, scene) end

---Uncovers the new scene in the direction of its name. InOut begins in the centre of the window, OutIn at the edges.
---@class cc.TransitionProgressRadialCCW: cc.TransitionProgress
cc.TransitionProgressRadialCCW = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionProgressRadialCCW
function cc.TransitionProgressRadialCCW:create(duration, scene) end

---Uncovers the new scene in the direction of its name. InOut begins in the centre of the window, OutIn at the edges.
---@class cc.TransitionProgressRadialCW: cc.TransitionProgress
cc.TransitionProgressRadialCW = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionProgressRadialCW
function cc.TransitionProgressRadialCW:create(duration, scene) end

---Uncovers the new scene in the direction of its name. InOut begins in the centre of the window, OutIn at the edges.
---@class cc.TransitionProgressHorizontal: cc.TransitionProgress
cc.TransitionProgressHorizontal = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionProgressHorizontal
function cc.TransitionProgressHorizontal:create(duration, scene) end

---Uncovers the new scene in the direction of its name. InOut begins in the centre of the window, OutIn at the edges.
---@class cc.TransitionProgressVertical: cc.TransitionProgress
cc.TransitionProgressVertical = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionProgressVertical
function cc.TransitionProgressVertical:create(duration, scene) end

---Uncovers the new scene in the direction of its name. InOut begins in the centre of the window, OutIn at the edges.
---@class cc.TransitionProgressInOut: cc.TransitionProgress
cc.TransitionProgressInOut = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionProgressInOut
function cc.TransitionProgressInOut:create(duration, scene) end

---Uncovers the new scene in the direction of its name. InOut begins in the centre of the window, OutIn at the edges.
---@class cc.TransitionProgressOutIn: cc.TransitionProgress
cc.TransitionProgressOutIn = {}

---@param duration number
---@param scene cc.Scene
---@return cc.TransitionProgressOutIn
function cc.TransitionProgressOutIn:create(duration, scene) end

---A node with a second list of children, for its internal parts. `removeAllChildren` doesn't remove these. The drawing order is: children with a negative Z order, parts with a negative Z order, the node itself, the other parts, the other children.
---@class cc.ProtectedNode: cc.Node
cc.ProtectedNode = {}

---@return cc.ProtectedNode
function cc.ProtectedNode:create() end

---@param tag number
---@return cc.Node|table
function cc.ProtectedNode:getProtectedChildByTag(tag) end

function cc.ProtectedNode:removeAllProtectedChildren() end

---`cleanup` as in removeFromParent
---@param cleanup boolean
function cc.ProtectedNode:removeAllProtectedChildrenWithCleanup(cleanup) end

---@param child cc.Node
---@param localZOrder number
function cc.ProtectedNode:reorderProtectedChild(child, localZOrder) end

function cc.ProtectedNode:sortAllProtectedChildren() end

function cc.ProtectedNode:disableCascadeColor() end

---@param child cc.Node
---@param localZOrder? number
---@param tag? number
function cc.ProtectedNode:addProtectedChild(child, localZOrder, tag) end

---`cleanup` as in removeFromParent
---@param child cc.Node
---@param cleanup? boolean
function cc.ProtectedNode:removeProtectedChild(child, cleanup) end

---`cleanup` as in removeFromParent
---@param tag number
---@param cleanup? boolean
function cc.ProtectedNode:removeProtectedChildByTag(tag, cleanup) end

---A nine-slice: an image whose corners stay unchanged at any size, while the parts between them are stretched. If the corners don't fit, they overlap. The cap insets are the rectangle between the corners, in points from the upper left corner of the image. An empty rectangle stands for the middle third in both directions. For a sprite frame that was trimmed, they refer to the trimmed image, and the transparent border isn't shown.
---@class cc.Scale9Sprite: cc.Node
cc.Scale9Sprite = {}

---@param batchNode cc.SpriteBatchNode
---@param region {x: number, y: number, width: number, height: number}
---@param rotated boolean
---@param capInsets {x: number, y: number, width: number, height: number}
---@return boolean
function cc.Scale9Sprite:updateWithBatchNode(batchNode, region, rotated, capInsets) end

---Creates a sprite with the same image and other cap insets.
---@param capInsets {x: number, y: number, width: number, height: number}
---@return cc.Scale9Sprite
function cc.Scale9Sprite:resizableSpriteWithCapInsets(capInsets) end

---resets the size and the cap insets
---@param spriteFrame cc.SpriteFrame|nil
function cc.Scale9Sprite:setSpriteFrame(spriteFrame) end

---Returns a batch node with the nine parts as sprites. From now on it draws the image, until another image is set. Nil without an image.
---@return cc.SpriteBatchNode|table
function cc.Scale9Sprite:getScale9Image() end

---@param size {width: number, height: number}
function cc.Scale9Sprite:setPreferredSize(size) end

---@return {width: number, height: number}
function cc.Scale9Sprite:getPreferredSize() end

---@return {width: number, height: number}
function cc.Scale9Sprite:getOriginalSize() end

---Resets the preferred size to the original size. The content size doesn't change.
---@param capInsets {x: number, y: number, width: number, height: number}
function cc.Scale9Sprite:setCapInsets(capInsets) end

---@return {x: number, y: number, width: number, height: number}
function cc.Scale9Sprite:getCapInsets() end

---@param inset number
function cc.Scale9Sprite:setInsetLeft(inset) end

---@param inset number
function cc.Scale9Sprite:setInsetTop(inset) end

---@param inset number
function cc.Scale9Sprite:setInsetRight(inset) end

---@param inset number
function cc.Scale9Sprite:setInsetBottom(inset) end

---@return number
function cc.Scale9Sprite:getInsetLeft() end

---@return number
function cc.Scale9Sprite:getInsetTop() end

---@return number
function cc.Scale9Sprite:getInsetRight() end

---@return number
function cc.Scale9Sprite:getInsetBottom() end

---@return boolean
function cc.Scale9Sprite:init() end

---@param capInsets {x: number, y: number, width: number, height: number}
---@param file string|number
---@return boolean
function cc.Scale9Sprite:initWithFile(capInsets, file) end

---@param file string|number
---@param region? {x: number, y: number, width: number, height: number}
---@param capInsets? {x: number, y: number, width: number, height: number}
---@return boolean
function cc.Scale9Sprite:initWithFile(file, region, capInsets) end

---@param name string|number
---@param capInsets? {x: number, y: number, width: number, height: number}
---@return boolean
function cc.Scale9Sprite:initWithSpriteFrameName(name, capInsets) end

---@param spriteFrame cc.SpriteFrame
---@param capInsets? {x: number, y: number, width: number, height: number}
---@return boolean
function cc.Scale9Sprite:initWithSpriteFrame(spriteFrame, capInsets) end

---Uses the texture and the blend function of the batch node, which stays unchanged.
---@param batchNode cc.SpriteBatchNode
---@param region {x: number, y: number, width: number, height: number}
---@param capInsets {x: number, y: number, width: number, height: number}
---@return boolean
function cc.Scale9Sprite:initWithBatchNode(batchNode, region, capInsets) end

---@param batchNode cc.SpriteBatchNode
---@param region {x: number, y: number, width: number, height: number}
---@param rotated boolean
---@param capInsets {x: number, y: number, width: number, height: number}
---@return boolean
function cc.Scale9Sprite:initWithBatchNode(batchNode, region, rotated, capInsets) end

---@param capInsets {x: number, y: number, width: number, height: number}
---@param file string|number
---@return cc.Scale9Sprite
function cc.Scale9Sprite:create(capInsets, file) end

---@param file? string|number
---@param region? {x: number, y: number, width: number, height: number}
---@param capInsets? {x: number, y: number, width: number, height: number}
---@return cc.Scale9Sprite
function cc.Scale9Sprite:create(file, region, capInsets) end

---@param name string|number
---@param capInsets? {x: number, y: number, width: number, height: number}
---@return cc.Scale9Sprite
function cc.Scale9Sprite:createWithSpriteFrameName(name, capInsets) end

---@param spriteFrame cc.SpriteFrame
---@param capInsets? {x: number, y: number, width: number, height: number}
---@return cc.Scale9Sprite
function cc.Scale9Sprite:createWithSpriteFrame(spriteFrame, capInsets) end

---@return cc.Scale9Sprite
function cc.Scale9Sprite:new() end

---Tells a layout where to put a widget. Each type of layout reads its own type of parameter.
---@class ccui.LayoutParameter: cc.Ref
ccui.LayoutParameter = {}

---@return ccui.LayoutParameter
function ccui.LayoutParameter:create() end

---@return ccui.LayoutParameter|table
function ccui.LayoutParameter:clone() end

---a new parameter of the same class
---@return ccui.LayoutParameter|table
function ccui.LayoutParameter:createCloneInstance() end

---@param model ccui.LayoutParameter
function ccui.LayoutParameter:copyProperties(model) end

---@return number # 0 none, 1 linear, 2 relative
function ccui.LayoutParameter:getLayoutType() end

---@param margin {left: number, top: number, right: number, bottom: number}
function ccui.LayoutParameter:setMargin(margin) end

---@return {left: number, top: number, right: number, bottom: number}
function ccui.LayoutParameter:getMargin() end

---@return ccui.LayoutParameter
function ccui.LayoutParameter:new() end

---The layout parameter of a widget in a row or a column.
---@class ccui.LinearLayoutParameter: ccui.LayoutParameter
ccui.LinearLayoutParameter = {}

---@return ccui.LinearLayoutParameter
function ccui.LinearLayoutParameter:create() end

---@param gravity number # 0 none, 1 left, 2 top, 3 right, 4 bottom, 5 center vertical, 6 center horizontal
function ccui.LinearLayoutParameter:setGravity(gravity) end

---@return number # 0 none, 1 left, 2 top, 3 right, 4 bottom, 5 center vertical, 6 center horizontal
function ccui.LinearLayoutParameter:getGravity() end

---@return ccui.LinearLayoutParameter
function ccui.LinearLayoutParameter:new() end

---The layout parameter of a widget that is aligned to its parent or to a sibling.
---@class ccui.RelativeLayoutParameter: ccui.LayoutParameter
ccui.RelativeLayoutParameter = {}

---@return ccui.RelativeLayoutParameter
function ccui.RelativeLayoutParameter:create() end

---@param align number # 0 none, 1 parent top left, 2 parent top center horizontal, 3 parent top right, 4 parent left center vertical, 5 center in parent, 6 parent right center vertical, 7 parent left bottom, 8 parent bottom center horizontal, 9 parent right bottom, 10 location above leftalign, 11 location above center, 12 location above rightalign, 13 location left of topalign, 14 location left of center, 15 location left of bottomalign, 16 location right of topalign, 17 location right of center, 18 location right of bottomalign, 19 location below leftalign, 20 location below center, 21 location below rightalign
function ccui.RelativeLayoutParameter:setAlign(align) end

---@return number # 0 none, 1 parent top left, 2 parent top center horizontal, 3 parent top right, 4 parent left center vertical, 5 center in parent, 6 parent right center vertical, 7 parent left bottom, 8 parent bottom center horizontal, 9 parent right bottom, 10 location above leftalign, 11 location above center, 12 location above rightalign, 13 location left of topalign, 14 location left of center, 15 location left of bottomalign, 16 location right of topalign, 17 location right of center, 18 location right of bottomalign, 19 location below leftalign, 20 location below center, 21 location below rightalign
function ccui.RelativeLayoutParameter:getAlign() end

---The name by which siblings can refer to the widget.
---@param name string|number
function ccui.RelativeLayoutParameter:setRelativeName(name) end

---@return string
function ccui.RelativeLayoutParameter:getRelativeName() end

---The relative name of the sibling that the widget is aligned to.
---@param name string|number
function ccui.RelativeLayoutParameter:setRelativeToWidgetName(name) end

---@return string
function ccui.RelativeLayoutParameter:getRelativeToWidgetName() end

---@return ccui.RelativeLayoutParameter
function ccui.RelativeLayoutParameter:new() end

---Base of all widgets. A widget reports touches, can look pressed or disabled, and can take its size and position from its parent in percent. The images and labels that it shows are not among its children.
---@class ccui.Widget: cc.ProtectedNode
ccui.Widget = {}

---@return ccui.Widget
function ccui.Widget:create() end

---Copies the widget and the widgets in it, but no other nodes.
---@return ccui.Widget|table
function ccui.Widget:clone() end

---@return string
function ccui.Widget:getName() end

---@param name string|number
function ccui.Widget:setName(name) end

---@return number
function ccui.Widget:getActionTag() end

---Animations from the editor find the widget by this tag.
---@param tag number
function ccui.Widget:setActionTag(tag) end

---@param name string|number
---@return ccui.Widget|table
function ccui.Widget:getChildByName(name) end

---@return boolean
function ccui.Widget:isEnabled() end

---A disabled widget takes no touches, and neither do the widgets in it, unless a plain cc.Node is between them. It looks the same until you also call `setBright(false)`.
---@param enabled boolean
function ccui.Widget:setEnabled(enabled) end

---@return boolean
function ccui.Widget:isBright() end

---false shows the disabled image, if there is one
---@param bright boolean
function ccui.Widget:setBright(bright) end

---changes only the look; prefer setHighlighted
---@param style number # -1 none, 0 normal, 1 highlight
function ccui.Widget:setBrightStyle(style) end

---@return boolean
function ccui.Widget:isHighlighted() end

---Whether the widget looks pressed. A touch that ends while this is false doesn't tap the widget.
---@param highlighted boolean
function ccui.Widget:setHighlighted(highlighted) end

---@return boolean
function ccui.Widget:isFlippedX() end

---@param flipped boolean
function ccui.Widget:setFlippedX(flipped) end

---@return boolean
function ccui.Widget:isFlippedY() end

---@param flipped boolean
function ccui.Widget:setFlippedY(flipped) end

---@return boolean
function ccui.Widget:isTouchEnabled() end

---On by default. A touch on the widget doesn't reach the nodes behind it.
---@param enabled boolean
function ccui.Widget:setTouchEnabled(enabled) end

---Replaces the previous listener. "Canceled" also means that the finger was lifted outside of the widget.
---@param callback function|nil # 0 began, 1 moved, 2 ended, 3 canceled
function ccui.Widget:addTouchEventListener(callback) end

---@return {x: number, y: number}
function ccui.Widget:getTouchStartPos() end

---The position of the last "moved" event, which may belong to an earlier touch. So use getTouchStartPos when a touch has begun, and getTouchEndPos when it has ended or was canceled.
---@return {x: number, y: number}
function ccui.Widget:getTouchMovePos() end

---@return {x: number, y: number}
function ccui.Widget:getTouchEndPos() end

---@param worldPoint {x: number, y: number}
---@return boolean
function ccui.Widget:hitTest(worldPoint) end

---Whether the point is visible through all clipping layouts around this widget.
---@param worldPoint {x: number, y: number}
---@return boolean
function ccui.Widget:clippingParentAreaContainPoint(worldPoint) end

---Passes on the latest touch of another widget, so that this widget scrolls with it if it is a list. `state` is the event of the touch: 0 began, 1 moved, 2 ended, 3 canceled.
---@param state number
---@param sender ccui.Widget
---@param worldPoint {x: number, y: number}
function ccui.Widget:checkChildInfo(state, sender, worldPoint) end

---@return {width: number, height: number}
function ccui.Widget:getSize() end

---Has no effect while isIgnoreContentAdaptWithSize is true, because the widget is as large as its image or text then.
---@param size {width: number, height: number}
function ccui.Widget:setSize(size) end

---The size that was set, even while it has no effect.
---@return {width: number, height: number}
function ccui.Widget:getCustomSize() end

---@return {width: number, height: number}
function ccui.Widget:getLayoutSize() end

---@return number # 0 absolute, 1 percent
function ccui.Widget:getSizeType() end

---@param type number # 0 absolute, 1 percent
function ccui.Widget:setSizeType(type) end

---@return {x: number, y: number}
function ccui.Widget:getSizePercent() end

---As a fraction of the parent's size: 1 means 100 percent.
---@param percent {x: number, y: number}
function ccui.Widget:setSizePercent(percent) end

---Whether the widget is as large as its image or text, instead of the size that was set.
---@param ignore boolean
function ccui.Widget:ignoreContentAdaptWithSize(ignore) end

---@return boolean
function ccui.Widget:isIgnoreContentAdaptWithSize() end

---@return cc.Node|table
function ccui.Widget:getVirtualRenderer() end

---@return {width: number, height: number}
function ccui.Widget:getVirtualRendererSize() end

---@return number # 0 absolute, 1 percent
function ccui.Widget:getPositionType() end

---@param type number # 0 absolute, 1 percent
function ccui.Widget:setPositionType(type) end

---@return {x: number, y: number}
function ccui.Widget:getPositionPercent() end

---As a fraction of the parent's size: 0.5 means its middle.
---@param percent {x: number, y: number}
function ccui.Widget:setPositionPercent(percent) end

---@return {x: number, y: number}
function ccui.Widget:getWorldPosition() end

---@return number
function ccui.Widget:getLeftInParent() end

---@return number
function ccui.Widget:getRightInParent() end

---@return number
function ccui.Widget:getTopInParent() end

---@return number
function ccui.Widget:getBottomInParent() end

---@param type number # 0 none, 1 linear, 2 relative
---@return ccui.LayoutParameter|table
function ccui.Widget:getLayoutParameter(type) end

---replaces the parameter of the same type
---@param parameter ccui.LayoutParameter|nil
function ccui.Widget:setLayoutParameter(parameter) end

---Computes the size and position again, for example after the parent's size has changed.
function ccui.Widget:updateSizeAndPosition() end

---@param parentSize {width: number, height: number}
function ccui.Widget:updateSizeAndPosition(parentSize) end

---@return boolean
function ccui.Widget:isFocused() end

---@param focused boolean
function ccui.Widget:setFocused(focused) end

---@return boolean
function ccui.Widget:isFocusEnabled() end

---@param enabled boolean
function ccui.Widget:setFocusEnabled(enabled) end

function ccui.Widget:requestFocus() end

---The widget that has the focus. With `isWidget`, the last one that had it and isn't a layout.
---@param isWidget boolean
---@return ccui.Widget
function ccui.Widget:getCurrentFocusedWidget(isWidget) end

---Moves the focus from `current` in this direction, and returns the widget that has it now.
---@param direction number # 0 left, 1 right, 2 up, 3 down
---@param current ccui.Widget|nil
---@return ccui.Widget|table
function ccui.Widget:findNextFocusedWidget(direction, current) end

---The widget keeps the size that is set. Games use it as the base of their own widgets.
---@return ccui.Widget
function ccui.Widget:new() end

---Searches a tree of widgets depth-first, beginning with the root. Children of nodes that aren't widgets are not found.
---@class ccui.Helper
ccui.Helper = {}

---@param root ccui.Widget|nil
---@param tag number
---@return ccui.Widget|table
function ccui.Helper:seekWidgetByTag(root, tag) end

---@param root ccui.Widget|nil
---@param name string|number
---@return ccui.Widget|table
function ccui.Helper:seekWidgetByName(root, name) end

---@param root ccui.Widget|nil
---@param tag number
---@return ccui.Widget|table
function ccui.Helper:seekActionWidgetByActionTag(root, tag) end

---A panel. It can have a background, clip its children and arrange its widgets.
---@class ccui.Layout: ccui.Widget
ccui.Layout = {}

---@return ccui.Layout
function ccui.Layout:create() end

---@return number # 0 absolute, 1 vertical, 2 horizontal, 3 relative
function ccui.Layout:getLayoutType() end

---@param type number # 0 absolute, 1 vertical, 2 horizontal, 3 relative
function ccui.Layout:setLayoutType(type) end

function ccui.Layout:requestDoLayout() end

---@return boolean
function ccui.Layout:isClippingEnabled() end

---@param enabled boolean
function ccui.Layout:setClippingEnabled(enabled) end

---@return number # 0 stencil, 1 scissor
function ccui.Layout:getClippingType() end

---both types have the same effect
---@param type number # 0 stencil, 1 scissor
function ccui.Layout:setClippingType(type) end

---@return boolean
function ccui.Layout:isLoopFocus() end

---Whether the focus goes from the last widget to the first one, and back.
---@param loop boolean
function ccui.Layout:setLoopFocus(loop) end

---@return boolean
function ccui.Layout:isPassFocusToChild() end

---Whether a widget in the layout gets the focus instead of the layout itself.
---@param pass boolean
function ccui.Layout:setPassFocusToChild(pass) end

---@param color {r: number, g: number, b: number}
function ccui.Layout:setBackGroundColor(color) end

---@param start {r: number, g: number, b: number}
---@param end_ {r: number, g: number, b: number}
function ccui.Layout:setBackGroundColor(start, end_) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Layout:setBackGroundImage(name, type) end

---@return number # 0 none, 1 solid, 2 gradient
function ccui.Layout:getBackGroundColorType() end

---@param type number # 0 none, 1 solid, 2 gradient
function ccui.Layout:setBackGroundColorType(type) end

---@return {r: number, g: number, b: number}
function ccui.Layout:getBackGroundColor() end

---@return {r: number, g: number, b: number}
function ccui.Layout:getBackGroundStartColor() end

---@return {r: number, g: number, b: number}
function ccui.Layout:getBackGroundEndColor() end

---@return {x: number, y: number}
function ccui.Layout:getBackGroundColorVector() end

---The direction of the gradient.
---@param vector {x: number, y: number}
function ccui.Layout:setBackGroundColorVector(vector) end

---@return number
function ccui.Layout:getBackGroundColorOpacity() end

---@param opacity number
function ccui.Layout:setBackGroundColorOpacity(opacity) end

function ccui.Layout:removeBackGroundImage() end

---@return {r: number, g: number, b: number}
function ccui.Layout:getBackGroundImageColor() end

---@param color {r: number, g: number, b: number}
function ccui.Layout:setBackGroundImageColor(color) end

---@return number
function ccui.Layout:getBackGroundImageOpacity() end

---@param opacity number
function ccui.Layout:setBackGroundImageOpacity(opacity) end

---@return boolean
function ccui.Layout:isBackGroundImageScale9Enabled() end

---@param enabled boolean
function ccui.Layout:setBackGroundImageScale9Enabled(enabled) end

---@return {x: number, y: number, width: number, height: number}
function ccui.Layout:getBackGroundImageCapInsets() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Layout:setBackGroundImageCapInsets(capInsets) end

---@return {width: number, height: number}
function ccui.Layout:getBackGroundImageTextureSize() end

---@return ccui.Layout
function ccui.Layout:createInstance() end

---@return ccui.Layout
function ccui.Layout:new() end

---A push button. It has a title, and an image for each of its states. Without an image, it has no size, and the player taps its title.
---@class ccui.Button: ccui.Widget
ccui.Button = {}

---@param normal? string|number
---@param pressed? string|number
---@param disabled? string|number
---@param type? number # 0 file, 1 sprite sheet
---@return ccui.Button
function ccui.Button:create(normal, pressed, disabled, type) end

---Images for the normal, the pressed and the disabled button. A missing one is replaced by the normal image.
---@param normal string|number
---@param pressed string|number
---@param disabled? string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Button:loadTextures(normal, pressed, disabled, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Button:loadTextureNormal(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Button:loadTexturePressed(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Button:loadTextureDisabled(name, type) end

---@param color {r: number, g: number, b: number, a: number}
---@param size? number
function ccui.Button:enableOutline(color, size) end

---@return boolean
function ccui.Button:isScale9Enabled() end

---Until a size is set, a nine-slice has the size of its image.
---@param enabled boolean
function ccui.Button:setScale9Enabled(enabled) end

---Whether the pressed image is shown slightly enlarged.
---@param enabled boolean
function ccui.Button:setPressedActionEnabled(enabled) end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Button:setCapInsets(capInsets) end

---@return {x: number, y: number, width: number, height: number}
function ccui.Button:getCapInsetsNormalRenderer() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Button:setCapInsetsNormalRenderer(capInsets) end

---@return {x: number, y: number, width: number, height: number}
function ccui.Button:getCapInsetsPressedRenderer() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Button:setCapInsetsPressedRenderer(capInsets) end

---@return {x: number, y: number, width: number, height: number}
function ccui.Button:getCapInsetsDisabledRenderer() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Button:setCapInsetsDisabledRenderer(capInsets) end

---@return string
function ccui.Button:getTitleText() end

---@param text string|number
function ccui.Button:setTitleText(text) end

---@return string
function ccui.Button:getTitleFontName() end

---A font file or a system font, as for Text.
---@param name string|number
function ccui.Button:setTitleFontName(name) end

---@return number
function ccui.Button:getTitleFontSize() end

---@param size number
function ccui.Button:setTitleFontSize(size) end

---@return {r: number, g: number, b: number}
function ccui.Button:getTitleColor() end

---@param color {r: number, g: number, b: number}
function ccui.Button:setTitleColor(color) end

---@return ccui.Button
function ccui.Button:createInstance() end

---@return ccui.Button
function ccui.Button:new() end

---A check box. A tap selects it, and the next tap unselects it.
---@class ccui.CheckBox: ccui.Widget
ccui.CheckBox = {}

---@return ccui.CheckBox
function ccui.CheckBox:create() end

---@param backGround string|number
---@param backGroundSelected string|number
---@param cross string|number
---@param backGroundDisabled string|number
---@param frontCrossDisabled string|number
---@param type? number # 0 file, 1 sprite sheet
---@return ccui.CheckBox
function ccui.CheckBox:create(backGround, backGroundSelected, cross, backGroundDisabled, frontCrossDisabled, type) end

---`backGroundSelected` is the box while it is pressed, and `cross` is the mark of a selected box. A missing image is replaced by that of the normal state.
---@param backGround string|number
---@param backGroundSelected string|number
---@param cross string|number
---@param backGroundDisabled string|number
---@param frontCrossDisabled string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.CheckBox:loadTextures(backGround, backGroundSelected, cross, backGroundDisabled, frontCrossDisabled, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.CheckBox:loadTextureBackGround(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.CheckBox:loadTextureBackGroundSelected(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.CheckBox:loadTextureFrontCross(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.CheckBox:loadTextureBackGroundDisabled(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.CheckBox:loadTextureFrontCrossDisabled(name, type) end

---@return boolean
function ccui.CheckBox:getSelectedState() end

---sends no event
---@param selected boolean
function ccui.CheckBox:setSelectedState(selected) end

---@param callback function|nil # 0 selected, 1 unselected
function ccui.CheckBox:addEventListenerCheckBox(callback) end

---Does nothing. Use the function that also has the class in its name, such as addEventListenerSlider.
---@param callback any
function ccui.CheckBox:addEventListener(callback) end

---@return ccui.CheckBox
function ccui.CheckBox:createInstance() end

---@return ccui.CheckBox
function ccui.CheckBox:new() end

---Shows an image.
---@class ccui.ImageView: ccui.Widget
ccui.ImageView = {}

---@param name? string|number
---@param type? number # 0 file, 1 sprite sheet
---@return ccui.ImageView
function ccui.ImageView:create(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.ImageView:loadTexture(name, type) end

---@return boolean
function ccui.ImageView:isScale9Enabled() end

---Until a size is set, a nine-slice has the size of its image.
---@param enabled boolean
function ccui.ImageView:setScale9Enabled(enabled) end

---@return {x: number, y: number, width: number, height: number}
function ccui.ImageView:getCapInsets() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.ImageView:setCapInsets(capInsets) end

---Shows only this part of the texture, in points. Has no effect on a nine-slice.
---@param rect {x: number, y: number, width: number, height: number}
function ccui.ImageView:setTextureRect(rect) end

---@return ccui.ImageView
function ccui.ImageView:createInstance() end

---@return ccui.ImageView
function ccui.ImageView:new() end

---A progress bar. It shows the part of an image that corresponds to its percentage.
---@class ccui.LoadingBar: ccui.Widget
ccui.LoadingBar = {}

---@param name? string|number
---@param percent? number
---@return ccui.LoadingBar
function ccui.LoadingBar:create(name, percent) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.LoadingBar:loadTexture(name, type) end

---@return number
function ccui.LoadingBar:getPercent() end

---limited to 0 to 100
---@param percent number
function ccui.LoadingBar:setPercent(percent) end

---@return number # 0 left, 1 right
function ccui.LoadingBar:getDirection() end

---@param direction number # 0 left, 1 right
function ccui.LoadingBar:setDirection(direction) end

---@return boolean
function ccui.LoadingBar:isScale9Enabled() end

---Until a size is set, a nine-slice has the size of its image.
---@param enabled boolean
function ccui.LoadingBar:setScale9Enabled(enabled) end

---@return {x: number, y: number, width: number, height: number}
function ccui.LoadingBar:getCapInsets() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.LoadingBar:setCapInsets(capInsets) end

---@return ccui.LoadingBar
function ccui.LoadingBar:createInstance() end

---@return ccui.LoadingBar
function ccui.LoadingBar:new() end

---A bar with a ball that the player drags, from 0 to 100 percent. Only the ball takes touches.
---@class ccui.Slider: ccui.Widget
ccui.Slider = {}

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Slider:loadBarTexture(name, type) end

---The part of the bar up to the ball.
---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Slider:loadProgressBarTexture(name, type) end

---@param normal string|number
---@param pressed string|number
---@param disabled string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Slider:loadSlidBallTextures(normal, pressed, disabled, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Slider:loadSlidBallTextureNormal(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Slider:loadSlidBallTexturePressed(name, type) end

---@param name string|number
---@param type? number # 0 file, 1 sprite sheet
function ccui.Slider:loadSlidBallTextureDisabled(name, type) end

---@return ccui.Slider
function ccui.Slider:create() end

---@return number
function ccui.Slider:getPercent() end

---from 0 to 100; drops the fraction, and sends no event
---@param percent number
function ccui.Slider:setPercent(percent) end

---@return boolean
function ccui.Slider:isScale9Enabled() end

---Until a size is set, a nine-slice has the size of its image.
---@param enabled boolean
function ccui.Slider:setScale9Enabled(enabled) end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Slider:setCapInsets(capInsets) end

---@return {x: number, y: number, width: number, height: number}
function ccui.Slider:getCapInsetsBarRenderer() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Slider:setCapInsetsBarRenderer(capInsets) end

---@return {x: number, y: number, width: number, height: number}
function ccui.Slider:getCapInsetsProgressBarRebderer() end

---@param capInsets {x: number, y: number, width: number, height: number}
function ccui.Slider:setCapInsetProgressBarRebderer(capInsets) end

---@param callback function|nil # 0 percent changed
function ccui.Slider:addEventListenerSlider(callback) end

---Does nothing. Use the function that also has the class in its name, such as addEventListenerSlider.
---@param callback any
function ccui.Slider:addEventListener(callback) end

---@return ccui.Slider
function ccui.Slider:createInstance() end

---@return ccui.Slider
function ccui.Slider:new() end

---Shows a text in a font file or a system font. Only system fonts support Arabic, Hebrew, Thai, the scripts of India and similar ones. To use `fonts/mine.ttf` as a system font, call it `mine`.
---@class ccui.Text: ccui.Widget
ccui.Text = {}

---@return ccui.Text
function ccui.Text:create() end

---@param text string|number
---@param fontName string|number
---@param fontSize number
---@return ccui.Text
function ccui.Text:create(text, fontName, fontSize) end

---@param color {r: number, g: number, b: number, a: number}
---@param size? number
function ccui.Text:enableOutline(color, size) end

---@return string
function ccui.Text:getString() end

---@param text string|number
function ccui.Text:setString(text) end

---@return number
function ccui.Text:getStringLength() end

---@return number # 0 system, 1 ttf
function ccui.Text:getType() end

---@return string
function ccui.Text:getFontName() end

---@param name string|number
function ccui.Text:setFontName(name) end

---@return number
function ccui.Text:getFontSize() end

---@param size number
function ccui.Text:setFontSize(size) end

---@param color {r: number, g: number, b: number, a: number}
function ccui.Text:setTextColor(color) end

---@param programState cc.GLProgramState|nil
function ccui.Text:setTextSpriteShader(programState) end

---@return {width: number, height: number}
function ccui.Text:getTextAreaSize() end

---@param size {width: number, height: number}
function ccui.Text:setTextAreaSize(size) end

---@return number # 0 left, 1 center, 2 right
function ccui.Text:getTextHorizontalAlignment() end

---@param alignment number # 0 left, 1 center, 2 right
function ccui.Text:setTextHorizontalAlignment(alignment) end

---@return number # 0 top, 1 center, 2 bottom
function ccui.Text:getTextVerticalAlignment() end

---@param alignment number # 0 top, 1 center, 2 bottom
function ccui.Text:setTextVerticalAlignment(alignment) end

---@return boolean
function ccui.Text:isTouchScaleChangeEnabled() end

---Whether the text grows while it is pressed.
---@param enabled boolean
function ccui.Text:setTouchScaleChangeEnabled(enabled) end

---@return ccui.Text
function ccui.Text:createInstance() end

---@return ccui.Text
function ccui.Text:new() end

---Shows a text with characters from an image. The image has cells of equal size, in the order of the character codes.
---@class ccui.TextAtlas: ccui.Widget
ccui.TextAtlas = {}

---@return ccui.TextAtlas
function ccui.TextAtlas:create() end

---@param text string|number
---@param charMapFile string|number
---@param itemWidth number
---@param itemHeight number
---@param startCharMap string|number
---@return ccui.TextAtlas
function ccui.TextAtlas:create(text, charMapFile, itemWidth, itemHeight, startCharMap) end

---@return string
function ccui.TextAtlas:getString() end

---@param text string|number
function ccui.TextAtlas:setString(text) end

---@return number
function ccui.TextAtlas:getStringLength() end

---The first character of `startCharMap` is that of the first cell.
---@param text string|number
---@param charMapFile string|number
---@param itemWidth number
---@param itemHeight number
---@param startCharMap string|number
function ccui.TextAtlas:setProperty(text, charMapFile, itemWidth, itemHeight, startCharMap) end

---Adapts the images and labels to the widget's size, if something has changed.
function ccui.TextAtlas:adaptRenderers() end

---@return ccui.TextAtlas
function ccui.TextAtlas:createInstance() end

---@return ccui.TextAtlas
function ccui.TextAtlas:new() end

---Shows a text in a bitmap font. It is invisible until setFntFile was called.
---@class ccui.TextBMFont: ccui.Widget
ccui.TextBMFont = {}

---@return ccui.TextBMFont
function ccui.TextBMFont:create() end

---@param text string|number
---@param fntFile string|number
---@return ccui.TextBMFont
function ccui.TextBMFont:create(text, fntFile) end

---@return string
function ccui.TextBMFont:getString() end

---@param text string|number
function ccui.TextBMFont:setString(text) end

---@return number
function ccui.TextBMFont:getStringLength() end

---@param file string|number
function ccui.TextBMFont:setFntFile(file) end

---@return ccui.TextBMFont
function ccui.TextBMFont:createInstance() end

---@return ccui.TextBMFont
function ccui.TextBMFont:new() end

---A text field. A tap opens the keyboard. The text is a single line, or wraps and scrolls if the field has a size of its own.
---@class ccui.TextField: ccui.Widget
ccui.TextField = {}

---@return ccui.TextField
function ccui.TextField:create() end

---@param placeholder string|number
---@param fontName string|number
---@param fontSize number
---@return ccui.TextField
function ccui.TextField:create(placeholder, fontName, fontSize) end

---@return string
function ccui.TextField:getStringValue() end

---@param text string|number
function ccui.TextField:setText(text) end

---@return string
function ccui.TextField:getPlaceHolder() end

---@param text string|number
function ccui.TextField:setPlaceHolder(text) end

---@return string
function ccui.TextField:getFontName() end

---@param name string|number
function ccui.TextField:setFontName(name) end

---@return number
function ccui.TextField:getFontSize() end

---@param size number
function ccui.TextField:setFontSize(size) end

---@return boolean
function ccui.TextField:isMaxLengthEnabled() end

---@param enabled boolean
function ccui.TextField:setMaxLengthEnabled(enabled) end

---@return number
function ccui.TextField:getMaxLength() end

---in characters; needs setMaxLengthEnabled(true)
---@param length number
function ccui.TextField:setMaxLength(length) end

---@return boolean
function ccui.TextField:isPasswordEnabled() end

---@param enabled boolean
function ccui.TextField:setPasswordEnabled(enabled) end

---@return string
function ccui.TextField:getPasswordStyleText() end

---@param text string|number
function ccui.TextField:setPasswordStyleText(text) end

---opens the keyboard
function ccui.TextField:attachWithIME() end

---closes the keyboard
function ccui.TextField:didNotSelectSelf() end

---@return boolean
function ccui.TextField:getAttachWithIME() end

---@param happened boolean
function ccui.TextField:setAttachWithIME(happened) end

---@return boolean
function ccui.TextField:getDetachWithIME() end

---@param happened boolean
function ccui.TextField:setDetachWithIME(happened) end

---@return boolean
function ccui.TextField:getInsertText() end

---@param happened boolean
function ccui.TextField:setInsertText(happened) end

---@return boolean
function ccui.TextField:getDeleteBackward() end

---@param happened boolean
function ccui.TextField:setDeleteBackward(happened) end

---@return {width: number, height: number}
function ccui.TextField:getTouchSize() end

---The size of the touch area. It has the same anchor point as the field.
---@param size {width: number, height: number}
function ccui.TextField:setTouchSize(size) end

---Whether the field takes touches in its touch area instead of its own box.
---@param enabled boolean
function ccui.TextField:setTouchAreaEnabled(enabled) end

---@param worldPoint {x: number, y: number}
---@return boolean
function ccui.TextField:hitTest(worldPoint) end

---@param size {width: number, height: number}
function ccui.TextField:setTextAreaSize(size) end

---@param alignment number # 0 left, 1 center, 2 right
function ccui.TextField:setTextHorizontalAlignment(alignment) end

---@param alignment number # 0 top, 1 center, 2 bottom
function ccui.TextField:setTextVerticalAlignment(alignment) end

---@param callback function|nil # 0 attach with ime, 1 detach with ime, 2 insert text, 3 delete backward
function ccui.TextField:addEventListenerTextField(callback) end

---Does nothing. Use the function that also has the class in its name, such as addEventListenerSlider.
---@param callback any
function ccui.TextField:addEventListener(callback) end

---@return ccui.TextField
function ccui.TextField:createInstance() end

---@return ccui.TextField
function ccui.TextField:new() end

---Shows a part of its content, which players and scripts can scroll. The children are in an inner container. All functions about children and layout apply to that container.
---@class ccui.ScrollView: ccui.Layout
ccui.ScrollView = {}

---@return ccui.ScrollView
function ccui.ScrollView:create() end

---@return ccui.Layout|table
function ccui.ScrollView:getInnerContainer() end

---@return {width: number, height: number}
function ccui.ScrollView:getInnerContainerSize() end

---A size smaller than that of the view is enlarged to it.
---@param size {width: number, height: number}
function ccui.ScrollView:setInnerContainerSize(size) end

---@return number # 0 none, 1 vertical, 2 horizontal, 3 both
function ccui.ScrollView:getDirection() end

---@param direction number # 0 none, 1 vertical, 2 horizontal, 3 both
function ccui.ScrollView:setDirection(direction) end

---@return boolean
function ccui.ScrollView:isBounceEnabled() end

---Whether the player can drag the content past its ends. It bounces back when the finger is lifted.
---@param enabled boolean
function ccui.ScrollView:setBounceEnabled(enabled) end

---@return boolean
function ccui.ScrollView:isInertiaScrollEnabled() end

---Whether the content goes on moving after the finger was lifted.
---@param enabled boolean
function ccui.ScrollView:setInertiaScrollEnabled(enabled) end

---The x coordinate in the view where the right end of the content stops. When the view gets another size, this is the right edge again.
---@param x number
function ccui.ScrollView:setRightBoundary(x) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToTop(seconds, attenuated) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToBottom(seconds, attenuated) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToLeft(seconds, attenuated) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToRight(seconds, attenuated) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToTopLeft(seconds, attenuated) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToTopRight(seconds, attenuated) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToBottomLeft(seconds, attenuated) end

---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToBottomRight(seconds, attenuated) end

---Scrolls to a position between the top (0) and the bottom (100). If `attenuated`, the movement slows down at the end.
---@param percent number
---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToPercentVertical(percent, seconds, attenuated) end

---Scrolls to a position between the left end (0) and the right end (100).
---@param percent number
---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToPercentHorizontal(percent, seconds, attenuated) end

---Only for views that scroll in both directions. The same applies to the functions for corners, such as scrollToTopLeft.
---@param percent {x: number, y: number}
---@param seconds number
---@param attenuated boolean
function ccui.ScrollView:scrollToPercentBothDirection(percent, seconds, attenuated) end

function ccui.ScrollView:jumpToTop() end

function ccui.ScrollView:jumpToBottom() end

function ccui.ScrollView:jumpToLeft() end

function ccui.ScrollView:jumpToRight() end

function ccui.ScrollView:jumpToTopLeft() end

function ccui.ScrollView:jumpToTopRight() end

function ccui.ScrollView:jumpToBottomLeft() end

function ccui.ScrollView:jumpToBottomRight() end

---@param percent number
function ccui.ScrollView:jumpToPercentVertical(percent) end

---@param percent number
function ccui.ScrollView:jumpToPercentHorizontal(percent) end

---@param percent {x: number, y: number}
function ccui.ScrollView:jumpToPercentBothDirection(percent) end

---@param callback function|nil # 0 scroll to top, 1 scroll to bottom, 2 scroll to left, 3 scroll to right, 4 scrolling, 5 bounce top, 6 bounce bottom, 7 bounce left, 8 bounce right
function ccui.ScrollView:addEventListenerScrollView(callback) end

---Does nothing. Use the function that also has the class in its name, such as addEventListenerSlider.
---@param callback any
function ccui.ScrollView:addEventListener(callback) end

---@return ccui.ScrollView
function ccui.ScrollView:createInstance() end

---@return ccui.ScrollView
function ccui.ScrollView:new() end

---A scroll view that arranges its items in a column or a row. New items get their positions before the next frame is drawn.
---@class ccui.ListView: ccui.ScrollView
ccui.ListView = {}

---@return ccui.ListView
function ccui.ListView:create() end

---default items are copies of this widget
---@param model ccui.Widget|nil
function ccui.ListView:setItemModel(model) end

function ccui.ListView:pushBackDefaultItem() end

---@param index number
function ccui.ListView:insertDefaultItem(index) end

---@param item ccui.Widget
function ccui.ListView:pushBackCustomItem(item) end

---an index out of range means the nearest end
---@param item ccui.Widget
---@param index number
function ccui.ListView:insertCustomItem(item, index) end

---@param index number
function ccui.ListView:removeItem(index) end

function ccui.ListView:removeLastItem() end

function ccui.ListView:removeAllItems() end

---nil when there is none
---@param index number
---@return ccui.Widget|table
function ccui.ListView:getItem(index) end

---@return (ccui.Widget|table)[]
function ccui.ListView:getItems() end

---The index of the last item that was touched.
---@return number
function ccui.ListView:getCurSelectedIndex() end

---alignment across the scroll direction
---@param gravity number # 0 left, 1 right, 2 center horizontal, 3 top, 4 bottom, 5 center vertical
function ccui.ListView:setGravity(gravity) end

---@return number
function ccui.ListView:getItemsMargin() end

---the space between the items
---@param margin number
function ccui.ListView:setItemsMargin(margin) end

function ccui.ListView:requestRefreshView() end

function ccui.ListView:refreshView() end

---@param item ccui.Widget|nil
---@return number
function ccui.ListView:getIndex(item) end

---The end event is also sent after a touch that has scrolled the list.
---@param callback function|nil # 0 on selected item start, 1 on selected item end
function ccui.ListView:addEventListenerListView(callback) end

---Does nothing. Use the function that also has the class in its name, such as addEventListenerSlider.
---@param callback any
function ccui.ListView:addEventListener(callback) end

---@return ccui.ListView
function ccui.ListView:createInstance() end

---@return ccui.ListView
function ccui.ListView:new() end

---Shows one page at a time. Each page is as large as the view. The player turns a page by dragging it by at least half of its width.
---@class ccui.PageView: ccui.Layout
ccui.PageView = {}

---@return ccui.PageView
function ccui.PageView:create() end

---@param page ccui.Layout
function ccui.PageView:addPage(page) end

---an index beyond the end appends the page
---@param page ccui.Layout
---@param index number
function ccui.PageView:insertPage(page, index) end

---@param page ccui.Layout
function ccui.PageView:removePage(page) end

---@param index number
function ccui.PageView:removePageAtIndex(index) end

function ccui.PageView:removeAllPages() end

---Adds the widget to the page with this index. If there is no such page, `forceCreate` appends one.
---@param widget ccui.Widget
---@param index number
---@param forceCreate boolean
function ccui.PageView:addWidgetToPage(widget, index, forceCreate) end

---nil when there is none
---@param index number
---@return ccui.Layout|table
function ccui.PageView:getPage(index) end

---@return (ccui.Layout|table)[]
function ccui.PageView:getPages() end

---@return number
function ccui.PageView:getCurPageIndex() end

---@param index number
function ccui.PageView:scrollToPage(index) end

---@param callback function|nil # 0 turning
function ccui.PageView:addEventListenerPageView(callback) end

---Does nothing. Use the function that also has the class in its name, such as addEventListenerSlider.
---@param callback any
function ccui.PageView:addEventListener(callback) end

---@return ccui.PageView
function ccui.PageView:createInstance() end

---@return ccui.PageView
function ccui.PageView:new() end

---A part of a RichText.
---@class ccui.RichElement: cc.Ref
ccui.RichElement = {}

---@param tag number
---@param color {r: number, g: number, b: number}
---@param opacity number
---@return boolean
function ccui.RichElement:init(tag, color, opacity) end

---@return ccui.RichElement
function ccui.RichElement:new() end

---@class ccui.RichElementText: ccui.RichElement
ccui.RichElementText = {}

---@param tag number
---@param color {r: number, g: number, b: number}
---@param opacity number
---@param text string|number
---@param fontName string|number
---@param fontSize number
---@return ccui.RichElementText
function ccui.RichElementText:create(tag, color, opacity, text, fontName, fontSize) end

---@param tag number
---@param color {r: number, g: number, b: number}
---@param opacity number
---@param text string|number
---@param fontName string|number
---@param fontSize number
---@return boolean
function ccui.RichElementText:init(tag, color, opacity, text, fontName, fontSize) end

---@return ccui.RichElementText
function ccui.RichElementText:new() end

---@class ccui.RichElementImage: ccui.RichElement
ccui.RichElementImage = {}

---takes as much space as without the scale
---@param tag number
---@param color {r: number, g: number, b: number}
---@param opacity number
---@param name string|number
---@param type number # 0 file, 1 sprite sheet
---@param scale number
---@return ccui.RichElementImage
function ccui.RichElementImage:create(tag, color, opacity, name, type, scale) end

---@param tag number
---@param color {r: number, g: number, b: number}
---@param opacity number
---@param name string|number
---@return boolean
function ccui.RichElementImage:init(tag, color, opacity, name) end

---@return ccui.RichElementImage
function ccui.RichElementImage:new() end

---@class ccui.RichElementCustomNode: ccui.RichElement
ccui.RichElementCustomNode = {}

---@param tag number
---@param color {r: number, g: number, b: number}
---@param opacity number
---@param node cc.Node
---@return ccui.RichElementCustomNode
function ccui.RichElementCustomNode:create(tag, color, opacity, node) end

---@param tag number
---@param color {r: number, g: number, b: number}
---@param opacity number
---@param node cc.Node
---@return boolean
function ccui.RichElementCustomNode:init(tag, color, opacity, node) end

---@return ccui.RichElementCustomNode
function ccui.RichElementCustomNode:new() end

---Shows texts, images and other nodes, one after the other.
---@class ccui.RichText: ccui.Widget
ccui.RichText = {}

---@return ccui.RichText
function ccui.RichText:create() end

---@param element ccui.RichElement
function ccui.RichText:pushBackElement(element) end

---@param element ccui.RichElement
---@param index number
function ccui.RichText:insertElement(element, index) end

---the space above each row, from the next layout on
---@param space number
function ccui.RichText:setVerticalSpace(space) end

function ccui.RichText:formatText() end

---@param ignore boolean
function ccui.RichText:ignoreContentAdaptWithSize(ignore) end

---@param element ccui.RichElement
function ccui.RichText:removeElement(element) end

---@param index number
function ccui.RichText:removeElement(index) end

---@param anchorPoint {x: number, y: number}
function ccui.RichText:setAnchorPoint(anchorPoint) end

---@return ccui.RichText
function ccui.RichText:new() end

---A part of a RichTextBox.
---@class ccui.RichTextBoxElement: cc.Ref
ccui.RichTextBoxElement = {}

---@return string
function ccui.RichTextBoxElement:getTag() end

---@param tag string|number
function ccui.RichTextBoxElement:setTag(tag) end

---@return ccui.RichTextBoxElement
function ccui.RichTextBoxElement:new() end

---A text in a RichTextBox. If `outLine` or `underLineSize` is below 1, there is no outline or underline.
---@class ccui.RichTextBoxElementText: ccui.RichTextBoxElement
ccui.RichTextBoxElementText = {}

---@param text string|number
---@param fontName string|number
---@param fontSize number
---@return ccui.RichTextBoxElementText
function ccui.RichTextBoxElementText:create(text, fontName, fontSize) end

---@param text string|number
---@param fontName string|number
---@param fontSize number
---@return boolean
function ccui.RichTextBoxElementText:init(text, fontName, fontSize) end

---@return string
function ccui.RichTextBoxElementText:getLinkUrl() end

---the text takes touches then, but a tap has no effect
---@param url string|number
function ccui.RichTextBoxElementText:setLinkUrl(url) end

---@return string
function ccui.RichTextBoxElementText:getText() end

---@param text string|number
function ccui.RichTextBoxElementText:setText(text) end

---@return string
function ccui.RichTextBoxElementText:getFontName() end

---@param name string|number
function ccui.RichTextBoxElementText:setFontName(name) end

---@return number
function ccui.RichTextBoxElementText:getFontSize() end

---@param size number
function ccui.RichTextBoxElementText:setFontSize(size) end

---@return {r: number, g: number, b: number}
function ccui.RichTextBoxElementText:getColor() end

---@param color {r: number, g: number, b: number}
function ccui.RichTextBoxElementText:setColor(color) end

---@return number
function ccui.RichTextBoxElementText:getOpacity() end

---@param opacity number
function ccui.RichTextBoxElementText:setOpacity(opacity) end

---@return {r: number, g: number, b: number, a: number}
function ccui.RichTextBoxElementText:getTextColor() end

---@param textColor {r: number, g: number, b: number, a: number}
function ccui.RichTextBoxElementText:setTextColor(textColor) end

---@return number
function ccui.RichTextBoxElementText:getOutLine() end

---@param outLine number
function ccui.RichTextBoxElementText:setOutLine(outLine) end

---@return {r: number, g: number, b: number, a: number}
function ccui.RichTextBoxElementText:getOutLineColor() end

---@param outLineColor {r: number, g: number, b: number, a: number}
function ccui.RichTextBoxElementText:setOutLineColor(outLineColor) end

---@return boolean
function ccui.RichTextBoxElementText:getShadow() end

---@param shadow boolean
function ccui.RichTextBoxElementText:setShadow(shadow) end

---@return number
function ccui.RichTextBoxElementText:getUnderLineSize() end

---@param underLineSize number
function ccui.RichTextBoxElementText:setUnderLineSize(underLineSize) end

---@return {r: number, g: number, b: number, a: number}
function ccui.RichTextBoxElementText:getUnderLineColor() end

---@param underLineColor {r: number, g: number, b: number, a: number}
function ccui.RichTextBoxElementText:setUnderLineColor(underLineColor) end

---Stores only the tag, and never calls the function. For text that reacts to taps, add a widget as a custom node.
---@param callback any
---@param tag string|number
function ccui.RichTextBoxElementText:setTouchCallBack(callback, tag) end

---has no effect
function ccui.RichTextBoxElementText:getTouchCallBack() end

---@return ccui.RichTextBoxElementText
function ccui.RichTextBoxElementText:new() end

---@class ccui.RichTextBoxElementImage: ccui.RichTextBoxElement
ccui.RichTextBoxElementImage = {}

---@param file string|number
---@return ccui.RichTextBoxElementImage
function ccui.RichTextBoxElementImage:create(file) end

---@param file string|number
---@return boolean
function ccui.RichTextBoxElementImage:init(file) end

---@return {r: number, g: number, b: number}
function ccui.RichTextBoxElementImage:getColor() end

---@param color {r: number, g: number, b: number}
function ccui.RichTextBoxElementImage:setColor(color) end

---@return number
function ccui.RichTextBoxElementImage:getOpacity() end

---@param opacity number
function ccui.RichTextBoxElementImage:setOpacity(opacity) end

---@return ccui.RichTextBoxElementImage
function ccui.RichTextBoxElementImage:new() end

---@class ccui.RichTextBoxElementCustomNode: ccui.RichTextBoxElement
ccui.RichTextBoxElementCustomNode = {}

---@param node cc.Node
---@return ccui.RichTextBoxElementCustomNode
function ccui.RichTextBoxElementCustomNode:create(node) end

---@param node cc.Node
---@return boolean
function ccui.RichTextBoxElementCustomNode:init(node) end

---@return {r: number, g: number, b: number}
function ccui.RichTextBoxElementCustomNode:getColor() end

---@param color {r: number, g: number, b: number}
function ccui.RichTextBoxElementCustomNode:setColor(color) end

---@return number
function ccui.RichTextBoxElementCustomNode:getOpacity() end

---@param opacity number
function ccui.RichTextBoxElementCustomNode:setOpacity(opacity) end

---@return ccui.RichTextBoxElementCustomNode
function ccui.RichTextBoxElementCustomNode:new() end

---Shows a text with markup. `<size=30>`, `<fontname="mine.ttf">`, `<color=FF8000FF>`, `<outline=2=000000FF>`, `<shadow>`, `<u>` and `<link="x">` apply until they are closed, for example by `</u>`. `</color>` restores white. `<img="star.png">` and `<br>` need no closing tag. Set the anchor point of the box to (0, 0): with any other anchor point, the text is shifted out of the box.
---@class ccui.RichTextBox: ccui.Widget
ccui.RichTextBox = {}

---@return ccui.RichTextBox
function ccui.RichTextBox:create() end

---@param markup string|number
---@param fontFile string|number
---@param fontSize number
---@param size {width: number, height: number}
---@return ccui.RichTextBox
function ccui.RichTextBox:create(markup, fontFile, fontSize, size) end

---@param markup string|number
---@param fontFile string|number
---@param fontSize number
---@param size {width: number, height: number}
---@return boolean
function ccui.RichTextBox:initWithStr(markup, fontFile, fontSize, size) end

---@param element ccui.RichTextBoxElement
function ccui.RichTextBox:pushBackElement(element) end

---@param element ccui.RichTextBoxElement
---@param index number
function ccui.RichTextBox:insertElement(element, index) end

---the space above each row, from the next layout on
---@param space number
function ccui.RichTextBox:setVerticalSpace(space) end

---has no effect any more
---@param priority number
function ccui.RichTextBox:setTouchPriority(priority) end

---@return number
function ccui.RichTextBox:getTouchPriority() end

function ccui.RichTextBox:formatText() end

---@param ignore boolean
function ccui.RichTextBox:ignoreContentAdaptWithSize(ignore) end

---@param element ccui.RichTextBoxElement
function ccui.RichTextBox:removeElement(element) end

---@param index number
function ccui.RichTextBox:removeElement(index) end

---@param anchorPoint {x: number, y: number}
function ccui.RichTextBox:setAnchorPoint(anchorPoint) end

---@return ccui.RichTextBox
function ccui.RichTextBox:new() end
