// Ahead of another text: the texture on unit 1 holds the alpha of the one on unit 0.
vec4 getColorWithAlpha(sampler2D tex, vec2 texCoord)
{
    float alpha = texture2D(CC_Texture1, texCoord).r;
    return vec4(texture2D(tex, texCoord).rgb * alpha, alpha);
}
#define getColor getColorWithAlpha
