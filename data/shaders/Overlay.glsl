// The interface, in front of everything. Coordinates are pixels from the upper left.
VARYING vec4 tint;
VARYING vec2 uv;

#ifdef VERTEX
ATTRIBUTE vec2 vertex;
ATTRIBUTE vec4 colour;
ATTRIBUTE vec2 uv0;
uniform vec4 extra0; // converts pixels to screen coordinates

void main()
{
    tint = colour;
    uv = uv0;
    gl_Position = vec4(vertex * extra0.xy + extra0.zw, 0.0, 1.0);
}
#else
uniform sampler2D picture0;

void main()
{
    RESULT = tint * TEXTURE(picture0, uv);
}
#endif
