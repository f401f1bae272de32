// The last step before the screen: antialiasing, glow and colour grading.
VARYING vec2 uv;
VARYING vec4 pixel; // its width and height, and the size of the picture in pixels
VARYING vec3 glow;
VARYING vec3 grading; // exposure, strength, number of slices

#ifdef VERTEX
ATTRIBUTE vec2 vertex;
uniform vec4 extra0; // the size of a pixel, the sign of y
uniform vec4 extra1;
uniform vec4 extra2;
void main()
{
    pixel = vec4(extra0.xy, 1.0 / extra0.xy);
    glow = extra1.rgb;
    grading = extra2.xyz;
    gl_Position = overPicture(vertex, extra0.z, uv);
}
#else
uniform sampler2D picture0;
#ifdef GLOW
uniform sampler2D picture1;
#endif
#ifdef GRADED
uniform sampler2D picture2;
#endif

// Returns a single pixel and its brightness, to which blue contributes little.
#ifdef MOBILE
#define POINT(x, y) TEXTURE(picture0, uv + vec2(x, y) * pixel.xy)
#else
#define POINT(x, y) texelFetch(picture0, at + ivec2(x, y), 0)
#endif
#define BRIGHTNESS(colour) dot(colour.rg, vec2(0.4, 0.6))

void main()
{
#ifndef MOBILE
    ivec2 at = ivec2(uv * pixel.zw);
#ifdef SMOOTH
    at = clamp(at, ivec2(1), ivec2(pixel.zw - 1.5)); // pixels beyond the edge do not exist
#endif
#endif
    vec3 colour = POINT(0, 0).rgb;
#ifdef SMOOTH
    // Where the brightness changes abruptly, a pixel is blended with its neighbours, mainly with those along the edge, which keeps it sharp.
    vec3 up = POINT(0, -1).rgb;
    vec3 down = POINT(0, 1).rgb;
    vec3 left = POINT(-1, 0).rgb;
    vec3 right = POINT(1, 0).rgb;
    vec4 jumps = abs(vec4(BRIGHTNESS(left), BRIGHTNESS(right), BRIGHTNESS(up), BRIGHTNESS(down)) - BRIGHTNESS(colour));
    vec2 across = jumps.xz + jumps.yw + 0.0001;
    float both = across.x + across.y;
    vec3 mixed = 0.5 * mix(up + down, left + right, 0.12 + 0.76 * across.y / both);
    colour = mix(colour, mixed, clamp(both * 8.0 - 0.3, 0.0, 0.66));
#endif
#ifdef GLOW
    colour += TEXTURE(picture1, uv).rgb * glow * (1.0 - 0.9 * max(colour.r, max(colour.g, colour.b)));
#endif
#ifdef GRADED
    colour = clamp(colour * grading.x, 0.0, 1.0);
    float slices = grading.z;
    float slice = colour.b * (slices - 1.0);
    float first = floor(slice);
    vec2 place = (colour.rg * (slices - 1.0) + 0.5) / vec2(slices * slices, slices);
    vec3 lower = TEXTURE(picture2, place + vec2(first / slices, 0.0)).rgb;
    vec3 upper = TEXTURE(picture2, place + vec2(min(first + 1.0, slices - 1.0) / slices, 0.0)).rgb;
    colour = mix(colour, mix(lower, upper, slice - first), grading.y);
#endif
    RESULT = vec4(colour, 1.0);
}
#endif
