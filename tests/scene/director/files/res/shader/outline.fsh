varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform vec3 u_outlineColor;
uniform float u_radius;
uniform float u_threshold;

void main()
{
    float around = texture2D(CC_Texture0, v_texCoord + vec2(u_radius, u_radius)).a;
    gl_FragColor = v_fragmentColor * vec4(u_outlineColor, step(u_threshold, around));
}
