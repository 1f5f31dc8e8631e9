varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform float outlineSize;
uniform vec3 outlineColor;
uniform vec2 textureSize;
uniform vec3 foregroundColor;

void main()
{
    float around = texture2D(CC_Texture0, v_texCoord + outlineSize / textureSize).a;
    gl_FragColor = v_fragmentColor * vec4(mix(outlineColor, foregroundColor, around), 1.0);
}
