-- Scripts can call OpenGL.

local scene = cc.Director:getInstance():getRunningScene()
local VERTEX_SHADER, FRAGMENT_SHADER, ARRAY_BUFFER, STATIC_DRAW = 0x8B31, 0x8B30, 0x8892, 0x88E4
local FLOAT, TRIANGLES, COMPILE_STATUS, LINK_STATUS = 0x1406, 4, 0x8B81, 0x8B82

local program = gl._createProgram()
for type, source in pairs {
    [VERTEX_SHADER] = 'attribute vec2 corner; void main() { gl_Position = vec4(corner, 0.0, 1.0); }',
    [FRAGMENT_SHADER] = 'precision mediump float; uniform vec4 color; void main() { gl_FragColor = color; }',
} do
    local shader = gl._createShader(type)
    gl._shaderSource(shader, source)
    gl._compileShader(shader)
    assert(gl._getShaderParameter(shader, COMPILE_STATUS) == 1, gl._getShaderInfoLog(shader))
    gl._attachShader(program, shader)
end
gl._linkProgram(program)
assert(gl._getProgramParameter(program, LINK_STATUS) == 1, gl._getProgramInfoLog(program))
local color, corner = gl._getUniformLocation(program, 'color'), gl._getAttribLocation(program, 'corner')

local corners = gl._createBuffer()
gl._bindBuffer(ARRAY_BUFFER, corners)
gl.bufferData(ARRAY_BUFFER, 6, {-1, -1, 3, -1, -1, 3}, STATIC_DRAW)   -- covers the whole window

local node = cc.GLNode:create()
scene:addChild(node)
node:registerScriptDrawHandler(function()
    gl._useProgram(program)
    gl.uniform4f(color, 0, 1, 0, 1)
    gl._bindBuffer(ARRAY_BUFFER, corners)
    gl.glEnableVertexAttribs(2 ^ corner)
    gl.vertexAttribPointer(corner, 2, FLOAT, false, 0, 0)
    gl.drawArrays(TRIANGLES, 0, 3)
end)
stage.step()
local pixel = stage.pixel(10, 10)
assert(pixel.r == 0 and pixel.g == 255 and gl.getError() == 0)
assert(table.concat(gl._getUniform(program, color), ' ') == '0 1 0 1')

-- A program of the engine draws with the numbers that its GLProgramState stores.
local state = cc.GLProgramState:create 'ShaderPositionColor'
state:setVertexAttribPointer('a_position', 2, FLOAT, false, 0, {0, 0, 90, 0, 0, 90}, 6)
state:setVertexAttribPointer('a_color', 4, FLOAT, false, 0, {0, 0, 1, 1, 0, 0, 1, 1, 0, 0, 1, 1}, 12)
node:setGLProgramState(state)
node:registerScriptDrawHandler(function(transform)
    state:apply(transform)
    gl.drawArrays(TRIANGLES, 0, 3)
end)
stage.step()
assert(stage.pixel(10, 10).b == 255 and stage.pixel(80, 80).b == 0)
node:removeFromParent()
gl.drawElements(TRIANGLES, 3, FLOAT, 0)   -- invalid type of indices, so nothing happens

-- Calls that would read beyond the numbers raise an error.
for _, call in ipairs {
    function() gl.uniform4fv(color, 1, 3, {1, 2, 3}) end,
    function() gl.drawElements(TRIANGLES, 3, 0x1403, 0) end,
    function() gl._texImage2D(0x0DE1, 0, 0x1908, 100, 100, 0, 0x1908, 0x1401, 4, {1, 2, 3, 4}) end,
} do
    assert(not pcall(call))
end

-- `getError` returns the OpenGL error of a script. The engine must not report it as its own.
gl.enable(12345)
stage.takeLog()
assert(cc.Texture2D:new():initWithString('text', 'Sans', 20) and stage.takeLog() == '')
assert(gl.getError() == 0x0500 and gl.getError() == 0)
