// A disc: texture coordinates are the place seen from its middle, in radii. What lies outside is not drawn at all, so
// that it is round as a stencil too. The middles of the pixels of a thin line may lie right on its edge, so there is a little
// room for rounding.
varying vec4 v_color;
varying vec2 v_texcoord;

void main()
{
    if (length(v_texcoord) > 1.001) discard;
    gl_FragColor = v_color;
}
