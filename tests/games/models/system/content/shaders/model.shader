[[FX]]
sampler2D albedoMap = sampler_state { Address = Clamp; };   // Wrap for textures that repeat
float4 ambient = {0.2, 0.28, 0.4};

context AMBIENT {
    VertexShader = compile GLSL VS;
    PixelShader = compile GLSL FS_AMBIENT;
}

context LIGHTING {
    VertexShader = compile GLSL VS;
    PixelShader = compile GLSL FS_LIGHTING;
    ZWriteEnable = false;
    BlendMode = Add;
}

[[VS]]
#include "shaders/skinning.glsl"

uniform mat4 viewProjMat, worldMat;
uniform mat3 worldNormalMat;
attribute vec3 vertPos, normal;
attribute vec2 texCoords0;
varying vec3 place, facing;
varying vec2 texCoords;

void main()
{
    vec4 position = vec4(vertPos, 1), direction = vec4(normal, 0);
#ifdef _F01_Skinning
    position = skinned(position);
    direction = skinned(direction);
#endif
    place = (worldMat * position).xyz;
    facing = worldNormalMat * direction.xyz;
    texCoords = texCoords0;
    gl_Position = viewProjMat * vec4(place, 1);
}

[[FS_AMBIENT]]
precision mediump float;
uniform sampler2D albedoMap;
uniform vec4 ambient, customInstData[1];
varying vec2 texCoords;

void main()
{
    gl_FragColor = vec4(texture2D(albedoMap, texCoords).rgb * ambient.rgb + customInstData[0].rgb, 1);
}

[[FS_LIGHTING]]
precision mediump float;
uniform sampler2D albedoMap;
uniform vec4 lightPos;
uniform vec3 lightColor;
varying vec3 place, facing;
varying vec2 texCoords;

void main()
{
    vec3 normal = normalize(facing), toLight = normalize(lightPos.xyz - place);
    float reach = max(1.0 - distance(lightPos.xyz, place) / lightPos.w, 0.0);
    float shine = pow(max(dot(normal, normalize(toLight + vec3(0, 0, 1))), 0.0), 40.0);
    vec3 color = texture2D(albedoMap, texCoords).rgb * max(dot(normal, toLight), 0.0) + 0.35 * shine;
    gl_FragColor = vec4(color * lightColor * reach, 0);
}
