varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform vec4 u_textColor;
uniform vec4 u_effectColor;

void main()
{
    vec4 glyph = texture2D(CC_Texture0, v_texCoord);
    float text = glyph.a, outline = glyph.r;
    if (outline <= 0.0) discard;
    vec4 color = mix(u_effectColor, u_textColor, text);
    gl_FragColor = v_fragmentColor * vec4(color.rgb, max(text, outline) * color.a);
}
