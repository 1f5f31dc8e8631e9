varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform vec4 u_textColor;
uniform vec4 u_effectColor;

void main()
{
    float distance = texture2D(CC_Texture0, v_texCoord).a;
    float text = smoothstep(0.46, 0.54, distance);
    float glow = smoothstep(0.5, 1.0, sqrt(distance));
    vec4 color = mix(u_effectColor, u_textColor, text);
    gl_FragColor = v_fragmentColor * vec4(color.rgb, max(text, glow) * color.a);
}
