// Recolours a texture: each colour, in 16 levels a channel, is looked up in a region of another texture.
varying vec4 v_fragmentColor;
varying vec2 v_texCoord;
uniform sampler2D USER_Texture_Palette;
uniform vec4 USER_Palette_Coords;   // two corners of the region

vec3 lookUp(vec3 level)
{
    vec2 position = vec2((level.b + level.r / 16.0) / 16.0, level.g / 16.0);
    return texture2D(USER_Texture_Palette, mix(USER_Palette_Coords.xy, USER_Palette_Coords.zw, position)).rgb;
}

void main()
{
    vec4 color = getColor(CC_Texture0, v_texCoord);
    vec3 level = color.rgb * 15.0;
    color.rgb = mix(lookUp(floor(level)), lookUp(ceil(level)), fract(level));
    gl_FragColor = v_fragmentColor * color;
}
