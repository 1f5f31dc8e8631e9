[[FX]]
sampler2D albedoMap = sampler_state { Address = Clamp; };

context TRANSLUCENT {
    VertexShader = compile GLSL VS;
    PixelShader = compile GLSL FS;
    ZWriteEnable = false;
    BlendMode = Blend;
}

[[VS]]
uniform mat4 viewMat, projMat;
uniform vec3 parPosArray[64];
uniform vec2 parSizeAndRotArray[64];
uniform vec4 parColorArray[64];
attribute vec2 texCoords0;
attribute float parIdx;
varying vec2 texCoords;
varying vec4 color;

void main()
{
    int i = int(parIdx);
    vec2 corner = (texCoords0 - 0.5) * parSizeAndRotArray[i].x;
    texCoords = texCoords0;
    color = parColorArray[i];
    gl_Position = projMat * (viewMat * vec4(parPosArray[i], 1) + vec4(corner, 0, 0));
}

[[FS]]
precision mediump float;
uniform sampler2D albedoMap;
varying vec2 texCoords;
varying vec4 color;

void main()
{
    gl_FragColor = texture2D(albedoMap, texCoords) * color;
}
