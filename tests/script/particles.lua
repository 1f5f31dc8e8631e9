local scene = cc.Director:getInstance():getRunningScene()

-- Setting one property doesn't change the others.
local system = cc.ParticleSystemQuad:create()
assert(tolua.type(system) == 'cc.ParticleSystemQuad')
system:setAmplitudeYExVar(3)
assert(system:getAmplitudeYExVar() == 3 and system:getPeriodYExVar() == 0 and system:getAmplitudeYEx() == 0)
system:setMidColor2({r = 0.5, g = 1, b = 0, a = 1})
system:getMidColor2().r = 0
assert(system:getMidColor2().r == 0.5 and system:getMidColor2Var().r == 0)
system:setMidColor2(1)
assert(select('#', system:setMidColor2(1)) == 0 and system:getMidColor2().g == 1)
assert(select('#', system:getLife(1)) == 0)
system:setPosVar({x = 1, y = 2})
assert(system:getPosVar().y == 2 and system:getSourcePosition().y == 0)
system:setPositionType(2)
assert(system:getPositionType() == 2 and system:getEmitterMode() == 0)
system:setUseMidColor3(true)
assert(system:getUseMidColor3() == true and system:getUseMidColor1() == false)

-- A system is created from a file, from a dictionary, or without arguments.
system = cc.ParticleSystemQuad:create({maxParticles = 7, particleLifespan = 2})
assert(system:getTotalParticles() == 7 and system:getLife() == 2 and system:getEmissionRate() == 3.5)
assert(cc.ParticleSystemQuad:create('missing.plist') == nil)
assert(select('#', cc.ParticleSystemQuad:create('a', 'b')) == 0)
local fire = cc.ParticleFire:createWithTotalParticles(100)
assert(tolua.type(fire) == 'cc.ParticleFire' and fire:getTotalParticles() == 100 and fire:isBlendAdditive())

-- A single step of the simulation.
fire:setEmissionRate(10)
fire:_realUpdate(0.35)
assert(fire:getParticleCount() == 3)
fire:_realUpdate(1, false)
assert(fire:getParticleCount() == 3)

-- Particles don't change the random numbers of scripts.
math.randomseed(5)
local number = math.random()
math.randomseed(5)
assert(fire:addParticle() and math.random() == number)

local batch = cc.ParticleBatchNode:createWithTexture(fire:getTexture())
scene:addChild(batch)
batch:addChild(fire)
assert(fire:getBatchNode() == batch and batch:getTextureAtlas() == nil)
batch:disableParticle(0)
batch:setTextureAtlas(nil)
batch:insertChild(fire, 5)
fire:setBatchNode(nil)
stage.step()
assert(fire:getBatchNode() == batch)

-- The script's own update function runs in addition to the simulation, and may remove the system.
local calls = 0
system = cc.ParticleSun:create()
scene:addChild(system)
system:scheduleUpdateWithPriorityLua(function()
    calls = calls + 1
    if calls == 2 then system:removeFromParent() end
end, 0)
stage.steps(4)
assert(calls == 2)

-- The touch trail accepts any number of its settings.
for i = 1, 6 do
    local settings = {'missing.png', 80, 5, 0.01, true, false}
    assert(tolua.type(cc.TouchTrailLayer:create(unpack(settings, 1, i))) == 'cc.TouchTrailLayer')
end
