varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform float CC_alpha_value;

void main()
{
    vec4 color = getColor(CC_Texture0, v_texCoord);
    if (color.a <= CC_alpha_value) discard;
    gl_FragColor = color * v_fragmentColor;
}
