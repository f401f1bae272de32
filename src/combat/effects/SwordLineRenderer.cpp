#include "combat/effects/SwordLineRenderer.h"
#include "engine/world/App.h"

namespace tarnwick
{

void SwordLineRenderer::Describe(TypeOf<SwordLineRenderer>& type) { type.Field("Colour", &SwordLineRenderer::Colour); }

void SwordLineRenderer::OnCreated()
{
    _renderer = Find<MeshRenderer>();
    _renderer->Mesh = std::make_shared<Mesh>();
    Self().SetPose({}, {});
}

void SwordLineRenderer::AddPoints(const Vector3& point1, const Vector3& point2)
{
    _pairs.push_back({point1, point2, Distance(point1, point2)});
}

void SwordLineRenderer::OnFrame()
{
    if (_pairs.empty())
        return;
    constexpr float speed = 1, gone = 0.1f;
    for (Pair& pair : _pairs)
    {
        const Vector3 inwards = (pair.Point2 - pair.Point1).Unit() * speed * Time().Delta;
        pair.Point1 += inwards;
        pair.Point2 -= inwards;
    }
    std::erase_if(_pairs,
                  [](const Pair& pair)
                  {
                      // In a single long frame, the ends can move past each other.
                      const float left = Distance(pair.Point1, pair.Point2) / 2;
                      return left < gone || left * 2 > pair.FullWidth;
                  });
    if (_pairs.empty())
        AttackID = -1;
    draw();
}

/// Returns a point on a smooth curve through all pairs.
SwordLineRenderer::Pair SwordLineRenderer::between(size_t index, float part) const
{
    const Pair &from = _pairs[index], &to = _pairs[index + 1];
    const Pair& before = _pairs[index > 0 ? index - 1 : index];
    const Pair& after = _pairs[std::min(index + 2, _pairs.size() - 1)];
    auto curve = [&](Vector3 Pair::*point)
    {
        const Vector3 a = from.*point, b = to.*point;
        const Vector3 leaves = (b - before.*point) * 0.5f, arrives = (after.*point - a) * 0.5f;
        const float t = part, t2 = t * t, t3 = t2 * t;
        return a * (2 * t3 - 3 * t2 + 1) + leaves * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) + arrives * (t3 - t2);
    };
    return {curve(&Pair::Point1), curve(&Pair::Point2), Lerp(from.FullWidth, to.FullWidth, part)};
}

void SwordLineRenderer::draw()
{
    Mesh& mesh = *_renderer->Mesh;
    mesh.Clear();
    constexpr int steps = 4;
    // The ribbon of a long blade takes seconds to close. It fades out before the next blow, so that it hides nothing.
    constexpr float lostWhenFaded = 1.3f;
    for (size_t i = 0; i + 1 < _pairs.size(); ++i)
        for (int step = i == 0 ? 0 : 1; step <= steps; ++step)
        {
            const Pair pair = between(i, static_cast<float>(step) / steps);
            const float lost = pair.FullWidth - Distance(pair.Point1, pair.Point2);
            const float left = 1 - Clamp01(lost / std::min(pair.FullWidth, lostWhenFaded));
            // Brightest at the tip, and at the newest end.
            const float age =
                (static_cast<float>(i) + static_cast<float>(step) / steps) / static_cast<float>(_pairs.size() - 1);
            const tarnwick::Colour tip = Colour * (left * left * (0.25f + 0.75f * age));
            mesh.Positions.insert(mesh.Positions.end(), {pair.Point1, pair.Point2});
            mesh.Colours.insert(mesh.Colours.end(), {(tip * 0.1f).Bytes(), tip.Bytes()});
            const auto next = static_cast<uint32_t>(mesh.Positions.size());
            if (next > 2)
                mesh.Triangles.insert(mesh.Triangles.end(),
                                      {next - 4, next - 3, next - 2, next - 2, next - 3, next - 1});
        }
    mesh.Changed();
}

} // namespace tarnwick
