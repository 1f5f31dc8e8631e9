// Is put in front of another fragment shader. The texture on unit 1 holds the alpha of the texture on unit 0.
vec4 getColorWithAlpha(sampler2D tex, vec2 texCoord)
{
    float alpha = texture2D(CC_Texture1, texCoord).r;
    return vec4(texture2D(tex, texCoord).rgb * alpha, alpha);
}
#define getColor getColorWithAlpha
