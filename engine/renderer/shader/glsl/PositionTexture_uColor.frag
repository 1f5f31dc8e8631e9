varying vec2 v_texCoord;
uniform vec4 u_color;

void main()
{
    gl_FragColor = texture2D(CC_Texture0, v_texCoord) * u_color;
}
