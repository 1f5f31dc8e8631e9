// Draws a disc. The texture coordinates are the position relative to its centre, in radii. Pixels outside are
// discarded, not transparent, so that the disc is also round as a stencil. In a thin line, the middles of pixels may be
// exactly on the edge, so there is a small tolerance for rounding.
varying vec4 v_color;
varying vec2 v_texcoord;

void main()
{
    if (length(v_texcoord) > 1.001) discard;
    gl_FragColor = v_color;
}
