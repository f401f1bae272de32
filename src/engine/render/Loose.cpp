#include "engine/render/Loose.h"
#include "engine/render/Effects.h"
#include "engine/render/Lines.h"
#include "engine/render/ParticleSystem.h"

namespace tarnwick
{

namespace
{
std::shared_ptr<Texture> softDot()
{
    constexpr int size = 32;
    std::vector<Colour32> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
        {
            Vector2 at((static_cast<float>(x) + 0.5f) / size * 2 - 1, (static_cast<float>(y) + 0.5f) / size * 2 - 1);
            float light = Clamp01(1 - std::sqrt(at.X * at.X + at.Y * at.Y));
            pixels.push_back({255, 255, 255, static_cast<uint8_t>(255 * light * light * (3 - 2 * light))});
        }
    std::shared_ptr<Texture> dot = Texture::Make(size, size, pixels.data());
    dot->Repeats = false;
    return dot;
}
} // namespace

Loose::Loose(Gpu& gpu)
    : _gpu(gpu), _flat({{Ogre::VET_FLOAT3, Ogre::VES_POSITION},
                        {Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE},
                        {Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES}},
                       true),
      _solid(SolidParts, true), _dot(softDot()), _cube(Mesh::MakeBox()), _added(std::make_shared<Material>())
{
    _added->Blend = Material::Blending::Added;
}

void Loose::begin(const std::shared_ptr<Material>& look, const std::shared_ptr<Texture>& otherwise, const Vector3& near)
{
    _open.Blend = look ? look->Blend : Material::Blending::Mixed;
    _open.Picture = look && look->Texture() ? look->Texture() : otherwise;
    _open.Look = look;
    _open.FirstIndex = static_cast<uint32_t>(_into->size());
    _open.Distance = Distance(near, _sight.Eye);
}

void Loose::end(std::vector<Batch>& list)
{
    _open.IndexCount = static_cast<uint32_t>(_into->size()) - _open.FirstIndex;
    if (_open.IndexCount > 0)
        list.push_back(_open);
}

void Loose::quad(const Vector3& centre, const Vector3& x, const Vector3& y, Colour32 colour)
{
    auto first = static_cast<uint32_t>(_vertices.size());
    _vertices.push_back({centre - x + y, colour, {0, 0}});
    _vertices.push_back({centre + x + y, colour, {1, 0}});
    _vertices.push_back({centre + x - y, colour, {1, 1}});
    _vertices.push_back({centre - x - y, colour, {0, 1}});
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
        _into->push_back(first + corner);
}

void Loose::ribbon(std::span<const Vector3> points, float startWidth, float endWidth, const Colour& start,
                   const Colour& end)
{
    if (points.size() < 2)
        return;
    auto first = static_cast<uint32_t>(_vertices.size());
    for (size_t i = 0; i < points.size(); ++i)
    {
        const Vector3 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        const float t = static_cast<float>(i) / static_cast<float>(points.size() - 1);
        const Vector3 side = Cross(along, _sight.Eye - points[i]).Unit() * (Lerp(startWidth, endWidth, t) / 2);
        const Colour32 colour = Lerp(start, end, t).Bytes();
        _vertices.push_back({points[i] + side, colour, {t, 0}});
        _vertices.push_back({points[i] - side, colour, {t, 1}});
        if (i > 0)
            for (int corner : {-2, -1, 1, -2, 1, 0})
                _into->push_back(first + static_cast<uint32_t>(static_cast<int>(i) * 2 + corner));
    }
}

void Loose::solid(const Particle& particle, float size, const Prepared& shape)
{
    const Vector3 reach = Vector3::One() * (size * shape.Reach);
    if (size <= 0 || !_sight.Sees({particle.Position - reach, particle.Position + reach}))
        return;
    const Matrix at = Matrix::Of(particle.Position, Quaternion::FromEuler(particle.Rotation), Vector3::One() * size);
    const Vector3 toEye = _sight.Parallel ? _sight.Way : _sight.Eye - particle.Position;
    constexpr uint32_t none = 0xFFFFFFFFu;
    _corners.assign(shape.Vertices.size(), none);
    uint32_t begin = 0;
    for (const Prepared::Side& side : shape.Sides)
    {
        const uint32_t from = std::exchange(begin, side.End);
        // Sides that face away need no vertices either.
        if (from == side.End ||
            Dot(at.Direction(side.Normal), toEye) <= (_sight.Parallel ? 0 : side.Lowest * size * size))
            continue;
        for (uint32_t i = from; i < side.End; ++i)
        {
            uint32_t& corner = _corners[shape.Indices[i]];
            if (corner == none)
            {
                corner = static_cast<uint32_t>(_solidVertices.size());
                SolidVertex vertex = shape.Vertices[shape.Indices[i]];
                vertex.Position = at.Point(vertex.Position);
                const Vector3 normal =
                    at.Direction(Vector3(vertex.Normal[0], vertex.Normal[1], vertex.Normal[2]) - Vector3::One() * 127) /
                    size;
                for (int axis = 0; axis < 3; ++axis)
                    vertex.Normal[axis] = static_cast<uint8_t>(normal[axis] + 127.5f);
                vertex.Slot = 0;
                vertex.Colour = particle.Colour;
                _solidVertices.push_back(vertex);
            }
            _into->push_back(corner);
        }
    }
}

/// Draws a cube that is only one or two pixels in size as a square, lit like its most visible side. If it is even
/// smaller, a triangle is enough.
void Loose::speck(const Particle& particle, float size, bool isTiny)
{
    const Vector3 reach = Vector3::One() * size;
    if (size <= 0 || !_sight.Sees({particle.Position - reach, particle.Position + reach}))
        return;
    const Quaternion turn = Quaternion::FromEuler(particle.Rotation);
    const Vector3 toEye = _sight.Eye - particle.Position;
    Vector3 normal;
    float most = 0;
    for (const Vector3& side : {turn * Vector3::Right(), turn * Vector3::Up(), turn * Vector3::Forward()})
        if (const float shown = Dot(side, toEye); std::abs(shown) > most)
            most = std::abs(shown), normal = shown > 0 ? side : side * -1;
    SolidVertex vertex;
    for (int axis = 0; axis < 3; ++axis)
        vertex.Normal[axis] = static_cast<uint8_t>(normal[axis] * 127 + 127.5f);
    vertex.Colour = particle.Colour;
    const auto first = static_cast<uint32_t>(_solidVertices.size());
    const auto add = [&](const Vector3& corner)
    {
        vertex.Position = particle.Position + corner;
        _solidVertices.push_back(vertex);
    };
    const Vector3 x = _right * (size * 0.6f), y = _up * (size * 0.6f);
    if (isTiny)
        add(y * 1.6f), add((x - y) * 1.2f), add((x + y) * -1.2f);
    else
        add(y - x), add(y + x), add(x - y), add((x + y) * -1);
    for (uint32_t corner = 0; corner < 3; ++corner)
        _into->push_back(first + corner);
    for (uint32_t corner : {0u, 2u, 3u})
        if (!isTiny)
            _into->push_back(first + corner);
}

void Loose::Look(const Sight& sight, const Matrix& camera, float slope, Shown& shown,
                 const std::vector<Standing>& standing, std::vector<uint32_t>& into)
{
    _sight = sight;
    _right = camera.X, _up = camera.Y;
    _into = &into;
    // Beyond this many times its own size, a cube is only one or two pixels in size, for a field of view of 90 degrees.
    constexpr float specks = 144;
    const float zoom = Vector3(sight.Rows[4], sight.Rows[5], sight.Rows[6]).Length();
    _vertices.clear();
    _solidVertices.clear();
    _batches.clear();
    _solidBatches.clear();
    auto seen = [&](const Component& component)
    { return (sight.Layers >> component.Self().Layer() & 1) != 0 && !component.IsDoomed(); };

    for (const ParticleSystem* system : shown.Particles)
    {
        if (!seen(*system) || system->Count() == 0 || system->DrawnSize <= 0)
            continue;
        const bool isSolid = system->Look == ParticleSystem::Form::Solid;
        begin(system->Material, _dot, system->Particles().front().Position);
        for (const Particle& particle : system->Particles())
        {
            const float age = particle.Lifetime > 0 ? 1 - particle.Remaining / particle.Lifetime : 0;
            float size = particle.Size * system->DrawnSize * Lerp(1, system->SizeAtEnd, age);
            if (isSolid)
            {
                const float distance = Distance(particle.Position, sight.Eye);
                if (!system->Shape && !sight.Parallel) // right in front of the camera, one cube would fill the picture
                    size = std::min(size, distance / 5);
                const float away = distance * sight.Spares, far = specks * zoom * size;
                if (!system->Shape && !sight.Parallel && away > far)
                    speck(particle, size, away > 2 * far);
                else
                    solid(particle, size, Prepared::Of(system->Shape ? system->Shape : _cube));
                continue;
            }
            Colour colour = Colour(particle.Colour) * Lerp(Colour::White(), system->ColourAtEnd, age);
            if (float lived = particle.Lifetime - particle.Remaining; lived < system->FadeIn)
                colour.A *= lived / system->FadeIn;
            if (system->Look == ParticleSystem::Form::Streak)
            {
                const Vector3 way = particle.Velocity * system->StreakLength;
                const Vector3 side = Cross(way, sight.Eye - particle.Position).Unit() * (size / 2);
                quad(particle.Position - way / 2, way / 2 + way.Unit() * (size / 2), side, colour.Bytes());
                continue;
            }
            const float turn = particle.Rotation.Z * DegreesToRadians, c = std::cos(turn) * size / 2,
                        s = std::sin(turn) * size / 2;
            quad(particle.Position, camera.X * c + camera.Y * s, camera.Y * c - camera.X * s, colour.Bytes());
        }
        end(isSolid ? _solidBatches : _batches);
    }
    std::vector<Vector3> points;
    for (const LineRenderer* line : shown.Lines)
    {
        if (!seen(*line) || line->Points.size() < 2)
            continue;
        points = line->Points;
        if (line->IsLocal)
            for (Vector3& point : points)
                point = line->Self().Drawn().Point(point);
        begin(line->Material, nullptr, points.front());
        ribbon(points, line->StartWidth, line->EndWidth, line->StartColour, line->EndColour);
        end(_batches);
    }
    for (const TrailRenderer* trail : shown.Trails)
    {
        if (!seen(*trail) || trail->Points().size() < 2)
            continue;
        points.clear();
        for (const TrailRenderer::Point& point : trail->Points())
            points.push_back(point.Position);
        begin(trail->Material, nullptr, points.front());
        ribbon(points, trail->StartWidth, trail->EndWidth, trail->StartColour, trail->EndColour);
        end(_batches);
    }
    for (const Standing& drawing : standing)
    {
        // From behind, words and pictures would be mirrored.
        const Vector3 toEye = sight.Parallel ? sight.Way : sight.Eye - drawing.At.Origin;
        if (!(drawing.Layer & sight.Layers) || Dot(drawing.At.Z, toEye) > 0)
            continue;
        auto first = static_cast<uint32_t>(_vertices.size());
        for (const OverlayVertex& vertex : drawing.Frame.Vertices)
            _vertices.push_back({drawing.At.Point({vertex.Position.X, vertex.Position.Y, 0}), vertex.Tint, vertex.Uv});
        for (const OverlayCommand& command : drawing.Frame.Commands)
        {
            begin(nullptr, command.Picture, drawing.At.Origin);
            for (uint32_t i = 0; i < command.IndexCount; ++i)
                into.push_back(first + drawing.Frame.Indices[command.FirstIndex + i]);
            end(_batches);
        }
    }
    for (const LensFlare* flare : shown.Flares)
    {
        const Vector3 source = flare->Self().Drawn().Origin, to = source - sight.Eye;
        const float depth = Dot(to, camera.Z);
        if (!sight.Flares || !seen(*flare) || depth < 0.1f)
            continue;
        // Slightly in front of its source, so that the lamp's own body does not hide it.
        begin(_added, _dot, source);
        const float size = flare->Size * slope * depth;
        const Colour colour = flare->Colour.WithAlpha(Clamp01(flare->Brightness) * 0.8f);
        const Vector3 centre = source - to.Unit() * std::min(1.5f + depth * 0.05f, depth / 2);
        quad(centre, camera.X * size, camera.Y * size, colour.Bytes());
        quad(centre, camera.X * (size * 2.4f), camera.Y * (size * 0.06f), colour.Bytes());
        end(_batches);
    }
    std::stable_sort(_batches.begin(), _batches.end(),
                     [](const Batch& a, const Batch& b) { return a.Distance > b.Distance; });
}

void Loose::DrawSolid()
{
    if (_solidBatches.empty())
        return;
    _solid.Reserve(_solidVertices.size());
    _solid.Write(0, _solidVertices.size(), _solidVertices.data(), true);
    for (const Batch& batch : _solidBatches)
    {
        _gpu.Use(_gpu.Shader("Voxel"), {});
        const Colour tint = batch.Look ? batch.Look->Colour("_Tint") : Colour::White();
        const float glow = batch.Look ? batch.Look->Number("_GlowAmount") : 0;
        const float rows[] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, tint.R, tint.G, tint.B, glow, 0, 0, 0, 0};
        _gpu.Set(Gpu::Slots, rows, Gpu::RowsPerSlot);
        _gpu.Draw(_solid, batch.FirstIndex, batch.IndexCount);
    }
}

void Loose::DrawRest()
{
    if (_batches.empty())
        return;
    _flat.Reserve(_vertices.size());
    _flat.Write(0, _vertices.size(), _vertices.data(), true);
    for (const Batch& batch : _batches)
    {
        const bool isAdded = batch.Blend == Material::Blending::Added;
        _gpu.Use(_gpu.Shader("Unlit", isAdded ? " ADDED" : " MIXED"),
                 {.Blend = isAdded ? batch.Blend : Material::Blending::Mixed, .BothSides = true, .DepthWrite = false});
        const Colour tint = batch.Look ? batch.Look->Colour("_Color") : Colour::White();
        const float values[] = {tint.R, tint.G, tint.B, tint.A};
        _gpu.Set(Gpu::Extra, values, 1);
        _gpu.Put(0, batch.Picture);
        _gpu.Draw(_flat, batch.FirstIndex, batch.IndexCount);
    }
}

} // namespace tarnwick
