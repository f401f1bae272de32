// Extracts the glowing parts of a picture, at a quarter of its size.
VARYING vec2 uv;
VARYING vec2 pixel;

#ifdef VERTEX
ATTRIBUTE vec2 vertex;
uniform vec4 extra0; // the size of a source pixel, the sign of y
void main()
{
    pixel = extra0.xy;
    gl_Position = overPicture(vertex, extra0.z, uv);
}
#else
uniform sampler2D picture0;
vec3 bright(vec2 at)
{
    vec4 colour = TEXTURE(picture0, at);
    return colour.rgb * colour.a;
}
void main()
{
    RESULT = vec4((bright(uv - pixel) + bright(uv + pixel) + bright(uv + vec2(pixel.x, -pixel.y)) + bright(uv + vec2(-pixel.x, pixel.y))) * 0.25, 1.0);
}
#endif
