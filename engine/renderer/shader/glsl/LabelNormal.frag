varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform vec4 u_textColor;

void main()
{
    gl_FragColor = v_fragmentColor * vec4(u_textColor.rgb, u_textColor.a * texture2D(CC_Texture0, v_texCoord).a);
}
