#include "core/util/DrawnThings.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shown.h"
#include <map>
#include <numeric>

namespace tarnwick
{

namespace
{
/// A way, and the first surface on it.
struct Line
{
    Vector3 From, Way;
    bool AlsoFromBehind = false;
    float Share = 1;
    bool IsFromBehind = false;
};

bool meets(const Bounds& box, const Line& line)
{
    float enter = 0, leave = line.Share;
    const auto cut = [&](float from, float way, float low, float high)
    {
        if (std::abs(way) < 1e-9f)
            return from >= low && from <= high;
        const auto [first, last] = std::minmax({(low - from) / way, (high - from) / way});
        enter = std::max(enter, first), leave = std::min(leave, last);
        return enter <= leave;
    };
    return cut(line.From.X, line.Way.X, box.Min.X, box.Max.X) && cut(line.From.Y, line.Way.Y, box.Min.Y, box.Max.Y) &&
           cut(line.From.Z, line.Way.Z, box.Min.Z, box.Max.Z);
}
} // namespace

/// The triangles of a mesh in a tree of boxes.
class DrawnThings::Solid
{
public:
    explicit Solid(const Mesh& mesh) : _version(mesh.Version())
    {
        for (uint32_t corner : mesh.Triangles)
            _corners.push_back(mesh.Positions[corner]);
        _order.resize(_corners.size() / 3);
        std::iota(_order.begin(), _order.end(), 0u);
        if (!_order.empty())
            divide(0, _order.size());
    }
    bool IsOf(const Mesh& mesh) const { return _version == mesh.Version(); }

    void Meet(Line& line) const
    {
        if (!_parts.empty())
            meet(0, line);
    }

private:
    struct Part
    {
        Bounds Box;
        size_t Begin, End;
        /// Of its halves the first follows it; 0 for none.
        size_t SecondHalf = 0;
    };

    void divide(size_t begin, size_t end)
    {
        const size_t here = _parts.size();
        const auto middleOf = [&](uint32_t triangle)
        { return _corners[triangle * 3] + _corners[triangle * 3 + 1] + _corners[triangle * 3 + 2]; };
        Bounds box, middles;
        for (size_t i = begin; i < end; ++i)
        {
            for (size_t corner = 0; corner < 3; ++corner)
                box.Add(_corners[_order[i] * 3 + corner]);
            middles.Add(middleOf(_order[i]));
        }
        _parts.push_back({box, begin, end});
        constexpr size_t fewest = 6;
        if (end - begin <= fewest)
            return;
        // Long strips lie over one another: what tells them apart is where their middles are.
        const Vector3 size = middles.Size();
        const auto place = [&](uint32_t triangle)
        {
            const Vector3 at = middleOf(triangle);
            return size.X >= size.Y && size.X >= size.Z ? at.X : size.Y >= size.Z ? at.Y : at.Z;
        };
        const size_t middle = (begin + end) / 2;
        const auto at = [&](size_t i) { return _order.begin() + static_cast<ptrdiff_t>(i); };
        std::nth_element(at(begin), at(middle), at(end), [&](uint32_t a, uint32_t b) { return place(a) < place(b); });
        divide(begin, middle);
        _parts[here].SecondHalf = _parts.size();
        divide(middle, end);
    }

    void meet(size_t index, Line& line) const
    {
        const Part& part = _parts[index];
        if (!meets(part.Box, line))
            return;
        if (part.SecondHalf != 0)
        {
            meet(index + 1, line);
            return meet(part.SecondHalf, line);
        }
        for (size_t i = part.Begin; i < part.End; ++i)
        {
            const Vector3* corner = &_corners[_order[i] * 3];
            const Vector3 a = corner[1] - corner[0], b = corner[2] - corner[0], across = Cross(line.Way, b);
            const float slope = Dot(a, across); // below zero from behind
            if (std::abs(slope) < 1e-12f || (slope < 0 && !line.AlsoFromBehind))
                continue;
            const Vector3 offset = line.From - corner[0], other = Cross(offset, a);
            const float u = Dot(offset, across) / slope, v = Dot(line.Way, other) / slope,
                        share = Dot(b, other) / slope;
            if (u < 0 || v < 0 || u + v > 1 || share <= 0 || share >= line.Share)
                continue;
            line.Share = share;
            line.IsFromBehind = slope < 0;
        }
    }

    int _version;
    std::vector<Vector3> _corners;
    std::vector<uint32_t> _order; // of triangles
    std::vector<Part> _parts;
};

/// Meshes are shared, and so is what was made of them.
struct DrawnThings::Cache
{
    struct Entry
    {
        std::weak_ptr<const Mesh> Of;
        std::shared_ptr<const Solid> Shape;
    };
    std::map<const Mesh*, Entry> Entries;
    size_t MostEntries = 256;

    std::shared_ptr<const Solid> ShapeOf(const std::shared_ptr<Mesh>& mesh)
    {
        Entry& entry = Entries[mesh.get()];
        if (entry.Of.lock() != mesh || !entry.Shape->IsOf(*mesh))
            entry = {mesh, std::make_shared<Solid>(*mesh)};
        const std::shared_ptr<const Solid> shape = entry.Shape;
        if (Entries.size() > MostEntries)
        {
            std::erase_if(Entries, [](const auto& each) { return each.second.Of.expired(); });
            MostEntries = std::max(MostEntries, Entries.size() * 2);
        }
        return shape;
    }
};

void DrawnThings::Gather(const Bounds& around, uint32_t layers, const Object* except)
{
    _things.clear();
    Cache& cache = App::Current().Kept<Cache>();
    for (MeshRenderer* renderer : Shown::Here().Meshes)
    {
        const Object& self = renderer->Self();
        if ((layers >> self.Layer() & 1) == 0 || !renderer->Mesh || !renderer->Material ||
            renderer->Material->Blend != Material::Blending::None)
            continue;
        if (renderer->Mesh->Box().Transformed(self.Drawn()).Overlaps(around) && !(except && self.IsBelow(*except)))
            _things.push_back({renderer, cache.ShapeOf(renderer->Mesh)});
    }
}

DrawnThings::Hit DrawnThings::First(const Vector3& from, const Vector3& to, bool alsoFromBehind) const
{
    Hit hit;
    for (const Thing& thing : _things)
    {
        const MeshRenderer* renderer = thing.Renderer.Get();
        if (!renderer || !renderer->Mesh || !renderer->Material)
            continue;
        const Matrix& at = renderer->Self().Drawn();
        Line line{.From = from, .Way = to - from, .Share = hit.Share};
        if (!meets(renderer->Mesh->Box().Transformed(at), line))
            continue;
        const bool hasBothSides = renderer->Material->BothSides;
        const Matrix toLocal = at.Inverse();
        line.From = toLocal.Point(from), line.Way = toLocal.Direction(to - from);
        line.AlsoFromBehind = alsoFromBehind || hasBothSides;
        thing.Shape->Meet(line);
        if (line.Share < hit.Share)
            hit = {&renderer->Self(), line.Share, line.IsFromBehind && !hasBothSides};
    }
    return hit;
}

bool DrawnThings::IsInside(const Vector3& point) const
{
    constexpr float far = 7;
    // Not quite along the axes, or a line could run along a face.
    const Vector3 ways[] = {{1, 0.04f, 0.03f}, {0.02f, 1, 0.03f}, {0.04f, 0.02f, 1}};
    return std::ranges::all_of(ways,
                               [&](const Vector3& way) {
                                   return First(point, point + way * far, true).IsFromBehind &&
                                          First(point, point - way * far, true).IsFromBehind;
                               });
}

} // namespace tarnwick
