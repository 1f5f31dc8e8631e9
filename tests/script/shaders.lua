-- Shader programs and their uniforms.

local scene = cc.Director:getInstance():getRunningScene()
local program = cc.GLProgram:createWithByteArrays([[
    attribute vec4 a_position;
    void main() { gl_Position = CC_PMatrix * a_position; }]], [[
    uniform vec4 u_color;
    uniform float u_light;
    uniform ivec2 u_list[2];
    uniform float u_weights[2];
    void main() { gl_FragColor = u_light * u_color + vec4(vec2(u_list[1]), u_weights[0] - u_weights[1], 0.0); }]])
assert(program:getUniform 'u_color'.size == 1 and program:getUniform 'missing' == nil)

program:use()
local function valueOf(name, ...)
    return table.concat(gl._getUniform(program:getProgram(), program:getUniformLocation(name)), ' ')
end
program:setUniformLocationF32(program:getUniformLocation 'u_color', 1, 2, 3, 4)
assert(valueOf 'u_color' == '1 2 3 4')
local list = program:getUniformLocation 'u_list'
for _, case in ipairs {{{7, 2, 3}, 2, '0'}, {{7, 2, 3, 4}, 2, '7'}} do   -- two vectors need more than three numbers
    local numbers, count, first = unpack(case)
    program:setUniformLocationWith2iv(list, numbers, count)
    assert(valueOf 'u_list' == first)
end
program:setUniformLocationWith2iv(list, {0, 0, 0, 0}, 2)

-- A GLProgramState stores the numbers that an attribute uses.
local sprite = cc.Sprite:create()
sprite:setTextureRect {width = 20, height = 20}
sprite:setPosition(50, 50)
scene:addChild(sprite)
local state = cc.GLProgramState:create(program)
state:setUniformVec4('u_color', {x = 1, w = 1})
state:setUniformFloat('u_light', 1)
state:setVertexAttribPointer('a_position', 2, 0x1406, false, 0, {1, 2}, 2)
sprite:setGLProgramState(state)
collectgarbage()
stage.step()
local pixel = stage.pixel(50, 50)
assert(pixel.r == 255 and pixel.g == 0)

-- An array that was set only on the program stays unchanged.
program:setUniformLocationF32(program:getUniformLocation 'u_weights', 1)
stage.step()
assert(stage.pixel(50, 50).b == 255)

-- After the game has removed its program, pictures and texts look as usual.
local frame = cc.SpriteFrame:createWithTexture(sprite:getTexture(), {x = 0, y = 0, width = 20, height = 20})
local batch = cc.SpriteBatchNode:createWithTexture(sprite:getTexture())
batch:addChild(cc.Sprite:createWithSpriteFrame(frame))
sprite:setVisible(false)
local nodes = {
    batch, cc.Sprite:createWithSpriteFrame(frame), cc.Scale9Sprite:createWithSpriteFrame(frame),
    cc.Label:createWithSystemFont('█', 'Sans', 40),
}
local function greens()
    stage.step()
    local values = {}
    for i in ipairs(nodes) do values[i] = stage.pixel(50 * i, 100).g end
    return table.concat(values, ' ')
end
for i, node in ipairs(nodes) do
    scene:addChild(node)
    node:setPosition(50 * i, 100)
    node:setGLProgramState(state)
end
assert(greens() == '0 0 0 0')
for _, node in ipairs(nodes) do node:setGLProgram(nil) end
assert(greens() == '255 255 255 255')

-- A second cache is empty until it is filled.
local second = cc.GLProgramCache:new()
assert(second:getGLProgram 'ShaderPositionColor' == nil)
second:loadDefaultGLPrograms()
assert(second:getGLProgram 'ShaderPositionColor')

-- A shader may contain #extension lines, although the engine adds lines above them.
assert(cc.GLProgram:createWithByteArrays('void main() { gl_Position = vec4(0.0); }', [[
    // #extension in a comment
    #extension GL_OES_standard_derivatives : enable
    void main() { gl_FragColor = vec4(fwidth(gl_FragCoord.x)); }]]))

-- An error contains the line number in the script's own source.
assert(not cc.GLProgram:createWithByteArrays('void main() { gl_Position = vec4(0.0); }', [[
    void main() {
        gl_FragColor = missing;
    }]]))
assert(stage.takeLog():find 'fragment shader does not compile: %d+:2%D')
