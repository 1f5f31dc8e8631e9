-- Scripts pass on touches to lists, pages and views, which don't get the touches of every node themselves.

local scene = cc.Director:getInstance():getRunningScene()

local function add(node, parent, x, y)
    node:setPosition(x, y)
    parent:addChild(node)
    return node
end

-- Moves a touch from (50, 50) by 10 points in each frame.
local function drag(dx, dy)
    local steps = math.max(math.abs(dx), math.abs(dy)) / 10
    stage.touchBegan(50, 50)
    for i = 1, steps do
        stage.step()
        stage.touchMoved(50 + dx * i / steps, 50 + dy * i / steps)
    end
end

-- ---- Lists and pages of 100 x 100 points. Each function returns the container, the row or page that is in view, and a
-- function that returns how far the container has scrolled.

local function makeBox()
    local box = ccui.Layout:create()
    box:setSize {width = 100, height = 100}
    return box
end
local function makeList()
    local list = add(ccui.ListView:create(), scene, 0, 0)
    list:setSize {width = 100, height = 100}
    for _ = 1, 9 do list:pushBackCustomItem(makeBox()) end
    stage.step()
    return list, list:getItem(0), function() return list:getInnerContainer():getPositionY() + 800 end
end
local function makePages()
    local pages = add(ccui.PageView:create(), scene, 0, 0)
    pages:setSize {width = 100, height = 100}
    for _ = 1, 2 do pages:addPage(makeBox()) end
    return pages, pages:getPage(0), function() return -pages:getPage(0):getPositionX() end
end

-- ---- Widgets that call a function with each event and its position. 0 is "began", 1 "moved", 2 "ended", 3 "cancelled".

local getters = {[0] = 'getTouchStartPos', 'getTouchMovePos', 'getTouchEndPos', 'getTouchEndPos'}

-- Returns a function that returns the events since its last call, except for moves.
local function handleTouches(widget, handle)
    local events = ''
    widget:addTouchEventListener(function(_, event)
        if event ~= 1 then events = events .. event end
        handle(widget, event, widget[getters[event]](widget))
    end)
    return function()
        local taken = events
        events = ''
        return taken
    end
end
local function addButton(parent, handle)
    local button = ccui.Button:create()
    button:setScale9Enabled(true)
    button:setSize {width = 100, height = 100}
    add(button, add(cc.Node:create(), parent, 0, 0), 50, 50)
    return handleTouches(button, handle), button
end

-- A touch that scrolls doesn't tap the button that it began on, whether that is in the list or above it.
for name, case in pairs {list = {makeList, 0, 40}, pages = {makePages, -40, 0}} do
    for _, isInside in ipairs {true, false} do
        local make, dx, dy = unpack(case)
        local container, row, getOffset = make()
        local takeEvents, button = addButton(isInside and row or scene, function(button, event, point)
            container:checkChildInfo(event, button, point)
        end)
        local what = name .. (isInside and ', button inside: ' or ', button above: ')
        stage.touchBegan(50, 50)
        stage.touchMoved(50 + dx / 10, 50 + dy / 10)
        stage.touchEnded(50 + dx / 10, 50 + dy / 10)
        assert(getOffset() == 0, what .. getOffset())
        assert(takeEvents() == '02', what)

        drag(dx, dy)
        assert(getOffset() == 40, what .. getOffset())
        assert(not button:isHighlighted(), what)
        stage.touchEnded(50 + dx, 50 + dy)
        assert(takeEvents() == '03', what)
        scene:removeAllChildren()
    end
end

-- Many games don't pass on "cancelled". A list still returns to its end, and a page turns back.
for name, case in pairs {list = {makeList, 0, -40}, pages = {makePages, -40, 0}} do
    local make, dx, dy = unpack(case)
    local container, row, getOffset = make()
    if name == 'list' then container:setBounceEnabled(true) end
    addButton(row, function(button, event, point)
        if event ~= 3 then container:checkChildInfo(event, button, point) end
    end)
    drag(dx, dy)
    assert(getOffset() ~= 0, name)
    stage.steps(20)   -- a touch that rests leaves no inertia
    stage.touchEnded(50 + dx, 50 + dy)
    stage.steps(60)
    assert(math.abs(getOffset()) < 1, name .. getOffset())
    scene:removeAllChildren()
end

-- The script may also name the list as the sender.
local pages, page, getOffset = makePages()
addButton(page, function(_, event, point) pages:checkChildInfo(event, pages, point) end)
drag(-40, 0)
assert(getOffset() == 40, getOffset())
stage.touchEnded(10, 50)
scene:removeAllChildren()

-- A list that passes on its own touches gets their ends.
local list, row
list, row, getOffset = makeList()
for _, item in ipairs(list:getItems()) do item:setTouchEnabled(false) end
local takeEvents = handleTouches(list, function(_, event, point) list:checkChildInfo(event, list, point) end)
drag(0, 40)
assert(getOffset() == 40, getOffset())
stage.touchEnded(50, 90)
assert(takeEvents() == '02')
scene:removeAllChildren()

-- A card that moves itself across the list is dragged, so it gets the end, and doesn't scroll the list on its way.
list, row, getOffset = makeList()
takeEvents = addButton(row, function(card, event, point)
    if event == 1 then card:setPosition(card:getParent():convertToNodeSpace(point)) end
    list:checkChildInfo(event, card, point)
end)
drag(-40, 0)
for y = 60, 90, 10 do stage.touchMoved(10, y) end
stage.touchEnded(10, 90)
assert(getOffset() == 0 and takeEvents() == '02')
scene:removeAllChildren()

-- The same applies to a button that scrolls its view itself.
local view = add(cc.ScrollView:create {width = 100, height = 100}, scene, 0, 0)
view:setContentSize {width = 100, height = 900}
view:setDirection(1)
takeEvents = addButton(view, function(_, event, point)
    if event == 1 then view:setContentOffset {x = 0, y = (point.y - 50) / 2} end
end)
drag(0, -40)
assert(view:getContentOffset().y == -20)
stage.touchEnded(50, 10)
assert(takeEvents() == '02')
scene:removeAllChildren()

-- ---- positions that aren't those of the touch

-- When a touch begins, getTouchMovePos() is still the position of the last one.
list, row, getOffset = makeList()
addButton(scene, function(button, event) list:checkChildInfo(event, button, button:getTouchMovePos()) end)
for distance = 40, 80, 40 do
    drag(0, 40)
    assert(getOffset() == distance, getOffset())
    for _ = 1, 20 do stage.step() end   -- a touch that rests leaves no inertia
    stage.touchEnded(50, 90)
end
scene:removeAllChildren()

-- A handle scrolls twice as fast as the touch, measured from the edge of the window or from the start of the touch.
for _, origin in ipairs {0, 50} do
    for _, isInside in ipairs {false, true} do
        list, row, getOffset = makeList()
        addButton(isInside and row or scene, function(handle, event, point)
            list:checkChildInfo(event, handle, {x = point.x, y = origin + 2 * (point.y - origin)})
        end)
        drag(0, 40)
        assert(getOffset() == 80, getOffset())
        stage.touchEnded(50, 90)
        stage.step()
        assert(getOffset() > 80, 'the list goes on by inertia')
        scene:removeAllChildren()
    end
end

-- A script may ignore that the touch slips to the side.
list, row, getOffset = makeList()
addButton(row, function(button, event, point) list:checkChildInfo(event, button, {x = 50, y = point.y}) end)
stage.touchBegan(50, 50)
for _, point in ipairs {{50, 60}, {51, 70}, {50, 80}, {50, 90}} do stage.touchMoved(unpack(point)) end
assert(getOffset() == 40, getOffset())
stage.touchEnded(50, 90)
scene:removeAllChildren()

-- An arrow scrolls by one row when it is pressed, or when it is tapped.
for _, when in ipairs {0, 2} do
    list, row, getOffset = makeList()
    takeEvents = addButton(scene, function(arrow, event)
        if event ~= when then return end
        for i, y in ipairs {10, 60, 110, 110} do list:checkChildInfo(({0, 1, 1, 2})[i], arrow, {x = 300, y = y}) end
    end)
    stage.tap(50, 50)
    assert(getOffset() == 100, getOffset())
    assert(takeEvents() == '02')
    scene:removeAllChildren()
end

-- ---- A cover passes on its touches to both views below it. Only the view on which the touch began scrolls.

local function makeView()
    local view = cc.ScrollView:create {width = 100, height = 100}
    view:setContentSize {width = 100, height = 900}
    view:setDirection(1)
    return view
end
local function makeTable()
    local view = cc.TableView:create {width = 100, height = 100}
    view:registerScriptHandler(function() return 100, 100 end, 6)
    view:registerScriptHandler(function() return cc.TableViewCell:create() end, 7)
    view:registerScriptHandler(function() return 9 end, 8)
    view:reloadData()
    return view
end
for name, case in pairs {view = {makeView, true}, table = {makeTable, true}, ['view without "began"'] = {makeView}} do
    local make, passesOnBegan = unpack(case)
    local views = {add(make(), scene, 0, 0), add(make(), scene, 100, 0)}
    for _, view in ipairs(views) do view:setContentOffset {x = 0, y = -500} end
    local listener = cc.EventListenerTouchOneByOne:create()
    listener:setSwallowTouches(true)
    for i, phase in ipairs {'Began', 'Moved', 'Ended', 'Cancelled'} do
        listener:registerScriptHandler(function(...)
            for _, view in ipairs((i > 1 or passesOnBegan) and views or {}) do view['onTouch' .. phase](view, ...) end
            return true
        end, 39 + i)
    end
    local cover = add(cc.Node:create(), scene, 0, 0)
    cover:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, cover)
    drag(0, 40)
    assert(views[1]:getContentOffset().y > -500, name)
    assert(views[2]:getContentOffset().y == -500, name)
    stage.touchEnded(50, 90)
    scene:removeAllChildren()
end

-- ---- A strip of towers, which the player drags out of it: the script drops a copy where the finger is lifted. A button
-- keeps the touch from the strip if its script follows the finger (event 4), and isn't prepared for "cancelled" (128).

for name, case in pairs {
    tap = {events = 32, expected = 'scrolled'},
    drag = {events = 2 + 4, expected = 'dropped'},
    ['drag while the strip is hidden'] = {events = 2 + 4, hides = true, expected = 'dropped'},
    ['one function for all events'] = {events = 511, expected = 'scrolled'},
} do
    local strip = add(cc.ScrollView:create {width = 100, height = 100}, scene, 0, 0)
    strip:setDirection(0)
    strip:setContentSize {width = 900, height = 100}
    local background = cc.Scale9Sprite:create()
    background:setPreferredSize {width = 80, height = 80}
    local tower = add(cc.ControlButton:create(background), strip, 50, 50)
    local moves, result = 0
    tower:registerControlEventHandler(function(_, event)
        if event == 2 or event == 4 then moves = moves + 1 end
    end, case.events)
    tower:registerControlEventHandler(function() strip:setVisible(not case.hides) end, 1)
    tower:registerControlEventHandler(function() result = 'dropped' end, 32 + 64)
    drag(-40, 0)
    stage.touchMoved(10, 200)   -- leaves the button
    stage.touchMoved(10, 250)
    stage.touchEnded(10, 250)
    if strip:getContentOffset().x < 0 then result = 'scrolled' end
    assert(result == case.expected and (result == 'scrolled' or moves == 5), name .. ': ' .. tostring(result) .. moves)
    scene:removeAllChildren()
end
