varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform vec4 u_textColor;

void main()
{
    float distance = texture2D(CC_Texture0, v_texCoord).a;
    float alpha = smoothstep(0.46, 0.54, distance) * u_textColor.a;
    gl_FragColor = v_fragmentColor * vec4(u_textColor.rgb, alpha);
}
