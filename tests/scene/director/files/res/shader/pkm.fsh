varying vec4 v_color;
varying vec2 v_texCoord;

void main()
{
    gl_FragColor = v_color * vec4(texture2D(CC_Texture0, v_texCoord).rgb, texture2D(CC_Texture1, v_texCoord).r);
}
