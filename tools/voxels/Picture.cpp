/*
 * Renders models on the CPU by casting parallel rays through dense voxel grids. DrawPicture builds
 * a Scene per model, gives it a row with one cell per camera view, and averages several rays per
 * pixel. Scene::Look follows a ray with Trace, shades the face it meets and calls Trace again
 * towards the sun for the shadow. Light is added up in linear terms and turned into display values
 * by a square root at the end.
 */
#include "tools/voxels/Picture.h"
#include "engine/base/Quaternion.h"
#include <stdexcept>
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

namespace tarnwick
{

namespace
{
/// All parts of a model in one dense grid, for fast rendering.
struct Scene
{
    // Low is the model position of the grid's first cell. Rays and the methods below use grid
    // coordinates, where cell i spans i to i + 1.
    CubelithPoint Low, Size;
    std::vector<Colour32> Colours;
    std::vector<bool> Solid;

    explicit Scene(const Model& model)
    {
        Canvas all;
        // Parts are merged where they were painted, and insert keeps the earlier part's voxel if
        // two overlap.
        for (const Part& part : model.Parts)
            for (const auto& voxel : part.Voxels.Voxels)
                all.Voxels.insert(voxel);
        const CubelithBox bounds = all.Bounds();
        // Leaves an empty layer around the model: voxels 0..3 give Low -1 and Size 6. A ray from
        // outside thus first enters an empty cell, and its step into a solid one determines the
        // face.
        Low = bounds.BottomLeftFront - CubelithPoint(1, 1, 1);
        Size = bounds.TopRightBack - Low + CubelithPoint(2, 2, 2);
        Colours.resize(static_cast<size_t>(Size.X * Size.Y * Size.Z));
        Solid.resize(Colours.size());
        for (const auto& [at, colour] : all.Voxels)
            Colours[index(at - Low)] = colour, Solid[index(at - Low)] = true;
    }
    // x runs fastest, then y, then z. The position must lie inside the grid.
    size_t index(const CubelithPoint& at) const { return static_cast<size_t>(at.X + Size.X * (at.Y + Size.Y * at.Z)); }
    // Places outside count as empty, so callers may ask about neighbours beyond the border.
    bool IsSolid(const CubelithPoint& at) const
    {
        for (int axis = 0; axis < 3; ++axis)
            if (at[axis] < 0 || at[axis] >= Size[axis])
                return false;
        return Solid[index(at)];
    }

    /// Follows a ray from voxel to voxel. Returns the last one before it ends or leaves the grid, and the face it hit.
    bool Trace(const Vector3& from, const Vector3& way, CubelithPoint& at, int& axis, Vector3& hit) const
    {
        // The ray is inside the grid between the last entry and the first exit over the three
        // axes. Starting at 0 keeps out what lies behind the origin and lets a ray begin inside
        // the grid, as the shadow ray does.
        float enter = 0, leave = 1e9f;
        for (int i = 0; i < 3; ++i)
        {
            // A ray parallel to these two faces crosses neither, so it must already lie between
            // them.
            if (std::abs(way[i]) < 1e-6f)
            {
                if (from[i] < 0 || from[i] >= static_cast<float>(Size[i]))
                    return false;
                continue;
            }
            float a = -from[i] / way[i], b = (static_cast<float>(Size[i]) - from[i]) / way[i];
            if (a > b)
                std::swap(a, b);
            if (a > enter)
                enter = a, axis = i;
            leave = std::min(leave, b);
        }
        if (enter >= leave)
            return false;
        // A small step past the face, so that rounding down picks the cell inside and not the one
        // before it.
        float distance = enter + 1e-4f;
        Vector3 point = from + way * distance;
        at = CubelithPoint(static_cast<int>(std::floor(point.X)), static_cast<int>(std::floor(point.Y)),
                           static_cast<int>(std::floor(point.Z)));
        while (distance < leave)
        {
            if (IsSolid(at))
            {
                hit = from + way * distance;
                return true;
            }
            float nearest = 1e9f;
            for (int i = 0; i < 3; ++i)
                if (std::abs(way[i]) > 1e-6f)
                {
                    // The face ahead is at + 1 for a positive direction and at itself for a
                    // negative one. Measuring from the origin each time keeps rounding errors from
                    // adding up.
                    const float face = (static_cast<float>(at[i] + (way[i] > 0)) - from[i]) / way[i];
                    if (face < nearest)
                        nearest = face, axis = i;
                }
            distance = nearest;
            at[axis] += way[axis] > 0 ? 1 : -1;
        }
        return false;
    }

    Vector3 Look(const Vector3& from, const Vector3& way, const Vector3& background) const
    {
        CubelithPoint at;
        int axis = 0;
        Vector3 hit;
        if (!Trace(from, way, at, axis, hit))
            return background;
        const Colour colour = Colours[index(at)];
        // Squaring brings the colour to roughly linear light. DrawPicture undoes it with the
        // square root.
        const Vector3 body(colour.R * colour.R, colour.G * colour.G, colour.B * colour.B);
        Vector3 normal;
        normal[axis] = way[axis] > 0 ? -1.0f : 1.0f;

        // Darkens corners with many neighbours, which shows a shape better than any light.
        const int u = (axis + 1) % 3, v = (axis + 2) % 3;
        // The free cell in front of the face. Neighbours are looked up in its layer, where they
        // rise above the face and form corners.
        CubelithPoint front = at;
        front[axis] += way[axis] > 0 ? -1 : 1;
        auto crowded = [&](int du, int dv)
        {
            CubelithPoint p = front;
            p[u] += du, p[v] += dv;
            return IsSolid(p) ? 1.0f : 0.0f;
        };
        // Finds the nearer side and how close the point is to it, from 0 in the middle to 1 at the
        // edge. With fu = 0.9 and one neighbour on that side, nu is 0.8 and shade is 1 - 0.45 *
        // 0.8 = 0.64.
        const float fu = hit[u] - std::floor(hit[u]), fv = hit[v] - std::floor(hit[v]);
        const int su = fu < 0.5f ? -1 : 1, sv = fv < 0.5f ? -1 : 1;
        const float nu = std::abs(fu - 0.5f) * 2, nv = std::abs(fv - 0.5f) * 2;
        const float shade =
            1 - 0.45f * std::min(1.0f, crowded(su, 0) * nu + crowded(0, sv) * nv + crowded(su, sv) * nu * nv);

        const Vector3 sun = Vector3(0.45f, 0.8f, 0.5f).Unit();
        float sunlight = std::max(Dot(normal, sun), 0.0f);
        CubelithPoint other;
        int otherAxis = 0;
        Vector3 otherHit;
        // Starts slightly off the face, or the ray would begin in the voxel it has just hit and
        // shade it.
        if (sunlight > 0 && Trace(hit + normal * 0.02f, sun, other, otherAxis, otherHit))
            sunlight = 0;
        // Without sun, an open face gets 0.55 on top, 0.35 at the side and 0.15 below.
        const float light = (0.35f + 0.2f * normal.Y) * shade + sunlight * 0.9f;
        // Alpha stands for glow here, not transparency: 1 adds nothing, and 0 adds 1.6 times the
        // colour regardless of shade.
        return body * (light + (1 - colour.A) * 1.6f);
    }
};
} // namespace

void DrawPicture(const std::vector<Model>& models, const std::string& file, int pixelsPerVoxel)
{
    constexpr Vector2 views[] = {{-30, 18}, {0, 0}, {-90, 0}, {150, 18}, {35, -25}}; // yaw and pitch of the camera
    constexpr int viewCount = std::size(views);
    constexpr int samples = 3;
    std::vector<Scene> scenes;
    int cell = 0;
    for (const Model& model : models)
    {
        scenes.emplace_back(model);
        // The grid's diagonal fits the cell from any angle. The largest model sets the cell size,
        // so all are drawn to the same scale.
        cell = std::max(cell, static_cast<int>(scenes.back().Size.ToVector3().Length()) * pixelsPerVoxel);
    }
    const int width = cell * viewCount, height = cell * static_cast<int>(scenes.size());
    std::vector<uint8_t> pixels(static_cast<size_t>(width * height * 3));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
        {
            const Scene& scene = scenes[static_cast<size_t>(y / cell)];
            const Vector2 view = views[x / cell];
            // The extra 180 degrees turn the rays from +z to -z, so yaw 0 looks at the model's
            // front.
            const Quaternion turn = Quaternion::FromEuler({view.Y, view.X + 180, 0});
            const Vector3 centre = scene.Size.ToVector3() / 2, way = turn * Vector3(0, 0, 1);
            Vector3 sum;
            // Nine rays per pixel in a 3x3 pattern, at 1/6, 1/2 and 5/6 of its width and height.
            for (int i = 0; i < samples * samples; ++i)
            {
                const float right = (static_cast<float>(x % cell) + (static_cast<float>(i % samples) + 0.5f) / samples -
                                     static_cast<float>(cell) / 2);
                // Image rows run downwards, so y is subtracted.
                const float up = (static_cast<float>(cell) / 2 - static_cast<float>(y % cell) -
                                  (static_cast<float>(i / samples) + 0.5f) / samples);
                // Steps back 300 voxels from the centre to start in front of the model.
                const Vector3 eye =
                    centre + turn * Vector3(right, up, 0) / static_cast<float>(pixelsPerVoxel) - way * 300;
                const float fade = 0.03f + 0.05f * static_cast<float>(y % cell) / static_cast<float>(cell);
                const Vector3 light = scene.Look(eye, way, Vector3(fade, fade * 1.1f, fade * 1.35f));
                // Each sample is capped before averaging, so one glowing spot cannot outweigh its
                // neighbours and the byte below stays within 255.
                for (int c = 0; c < 3; ++c)
                    sum[c] += std::sqrt(std::min(light[c], 1.0f));
            }
            for (int c = 0; c < 3; ++c)
                pixels[static_cast<size_t>((y * width + x) * 3 + c)] =
                    static_cast<uint8_t>(sum[c] / (samples * samples) * 255);
        }
    if (!stbi_write_png(file.c_str(), width, height, 3, pixels.data(), width * 3))
        throw std::runtime_error("cannot write " + file);
}

} // namespace tarnwick
