/*
 * Finds which drawn meshes stand between points by testing lines against their triangles. Gather
 * picks the candidate renderers, and the queries then run each line through Thing::Stops, first
 * against the box of the thing in the world, then, in the space of the mesh, against a Solid,
 * which is the tree of that mesh. Solids come from a Cache kept by the App, so renderers with the
 * same mesh share one. Gather has to run before the queries, and again when other things may have
 * come into the area, because the list does not update itself.
 */
#include "core/util/DrawnThings.h"
#include "core/util/FadedThings.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Shown.h"
#include <map>
#include <numeric>

namespace tarnwick
{

namespace
{
/// A line, and the first surface that it hits.
struct Line
{
    // Way is the whole stretch to the end point, not a unit vector, so positions on the line are
    // fractions of it. From (0, 0, 0) with Way (10, 0, 0), a Share of 0.3 is the point (3, 0, 0).
    Vector3 From, Way;
    bool AlsoFromBehind = false;
    // Going in, the limit up to which hits count; coming out, the place of the nearest hit. It
    // only ever shrinks.
    float Share = 1;
    bool IsFromBehind = false;
    /// Two edges of the triangle that was hit.
    Vector3 Edges[2];
};

// Cuts the line down to the stretch inside the box, one axis at a time. From X 0 with way 10, a
// box from 2 to 4 leaves the shares 0.2 to 0.4. A box that begins beyond the nearest hit so far
// fails too, because leave starts at line.Share.
bool meets(const Bounds& box, const Line& line)
{
    float enter = 0, leave = line.Share;
    const auto cut = [&](float from, float way, float low, float high)
    {
        // A line that runs along the box on this axis cannot be divided by its way. It is either
        // between the two sides all along or never.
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

/// The triangles of a mesh as a tree of boxes. The tree only grows where lines pass, because nobody ever stands near
/// most of a level.
class DrawnThings::Solid
{
public:
    // Triangle t has its corners at 3t to 3t + 2 in _corners, which never move. Dividing a part
    // only reorders the indices in _order.
    explicit Solid(const Mesh& mesh) : _version(mesh.Version())
    {
        _corners.reserve(mesh.Triangles.size());
        for (uint32_t corner : mesh.Triangles)
            _corners.push_back(mesh.Positions[corner]);
        _order.resize(_corners.size() / 3);
        std::iota(_order.begin(), _order.end(), 0u);
        _parts.push_back({mesh.Box(), 0, _order.size()});
    }
    bool IsOf(const Mesh& mesh) const { return _version == mesh.Version(); }

    // Can divide parts on the way, so even a query changes the tree that other renderers share.
    // Two threads must not query the same mesh at once.
    void Meet(Line& line) { meet(0, line); }

private:
    struct Part
    {
        Bounds Box;
        // A range in _order, without End itself.
        size_t Begin, End;
        /// The index of the first half; the second follows it. 0 if the part has not been divided.
        size_t Halves = 0;
    };

    // The sum of the corners is three times the centre, which serves as well for comparing.
    Vector3 middleOf(uint32_t triangle) const
    {
        return _corners[triangle * 3] + _corners[triangle * 3 + 1] + _corners[triangle * 3 + 2];
    }
    Part partOf(size_t begin, size_t end) const
    {
        Bounds box;
        for (size_t i = begin; i < end; ++i)
            for (size_t corner = 0; corner < 3; ++corner)
                box.Add(_corners[_order[i] * 3 + corner]);
        return {box, begin, end};
    }

    /// Long strips overlap, so they are divided by their centres.
    void divide(size_t index)
    {
        // Copies, because the push_back calls below can move _parts.
        const auto [begin, end] = std::pair(_parts[index].Begin, _parts[index].End);
        Bounds middles;
        for (size_t i = begin; i < end; ++i)
            middles.Add(middleOf(_order[i]));
        const Vector3 size = middles.Size();
        const auto place = [&](uint32_t triangle)
        {
            const Vector3 at = middleOf(triangle);
            return size.X >= size.Y && size.X >= size.Z ? at.X : size.Y >= size.Z ? at.Y : at.Z;
        };
        // Splitting by count, not by position, makes both halves smaller even if all centres
        // coincide, so the recursion ends. Thirteen triangles become 6 and 7, and only the 7 can
        // be divided again, into 3 and 4.
        const size_t middle = (begin + end) / 2;
        const auto at = [&](size_t i) { return _order.begin() + static_cast<ptrdiff_t>(i); };
        std::nth_element(at(begin), at(middle), at(end), [&](uint32_t a, uint32_t b) { return place(a) < place(b); });
        _parts[index].Halves = _parts.size();
        _parts.push_back(partOf(begin, middle));
        _parts.push_back(partOf(middle, end));
    }

    void meet(size_t index, Line& line)
    {
        if (!meets(_parts[index].Box, line))
            return;
        constexpr size_t fewest = 6;
        if (_parts[index].End - _parts[index].Begin > fewest)
        {
            if (_parts[index].Halves == 0)
                divide(index);
            // Copied for the same reason: the first recursive call may divide further parts and
            // move _parts.
            const size_t halves = _parts[index].Halves;
            meet(halves, line);
            return meet(halves + 1, line);
        }
        for (size_t i = _parts[index].Begin; i < _parts[index].End; ++i)
        {
            const Vector3* corner = &_corners[_order[i] * 3];
            const Vector3 a = corner[1] - corner[0], b = corner[2] - corner[0], across = Cross(line.Way, b);
            const float slope = Dot(a, across); // negative if the triangle is seen from behind
            if (std::abs(slope) < 1e-12f || (slope < 0 && !line.AlsoFromBehind))
                continue;
            const Vector3 offset = line.From - corner[0], other = Cross(offset, a);
            const float u = Dot(offset, across) / slope, v = Dot(line.Way, other) / slope,
                        share = Dot(b, other) / slope;
            // u and v are the weights of the edges a and b at the point of intersection. With 0.25
            // and 0.25 it is inside the triangle; with 0.7 and 0.6 it is past the third side.
            if (u < 0 || v < 0 || u + v > 1 || share <= 0 || share >= line.Share)
                continue;
            line.Share = share;
            line.IsFromBehind = slope < 0;
            line.Edges[0] = a, line.Edges[1] = b;
        }
    }

    int _version;
    std::vector<Vector3> _corners;
    std::vector<uint32_t> _order; // indices of triangles
    std::vector<Part> _parts;
};

/// Meshes are shared, so their trees are too.
struct DrawnThings::Cache
{
    struct Entry
    {
        std::weak_ptr<const Mesh> Of;
        std::shared_ptr<Solid> Shape;
    };
    // The key does not keep the mesh alive, so a new mesh can turn up at an old address. The weak
    // pointer in the entry tells the two apart.
    std::map<const Mesh*, Entry> Entries;
    size_t MostEntries = 256;

    std::shared_ptr<Solid> ShapeOf(const std::shared_ptr<Mesh>& mesh)
    {
        Entry& entry = Entries[mesh.get()];
        if (entry.Of.lock() != mesh || !entry.Shape->IsOf(*mesh))
            entry = {mesh, std::make_shared<Solid>(*mesh)};
        const std::shared_ptr<Solid> shape = entry.Shape;
        if (Entries.size() > MostEntries)
        {
            std::erase_if(Entries, [](const auto& each) { return each.second.Of.expired(); });
            // Raising the limit avoids a sweep on every call while many meshes are alive. If 200
            // of 257 entries remain, the next sweep waits for more than 400.
            MostEntries = std::max(MostEntries, Entries.size() * 2);
        }
        return shape;
    }
};

void DrawnThings::Gather(const Bounds& around, uint32_t layers, const Object* except)
{
    // The shapes stay null until a line first reaches the box of the thing.
    _things.clear();
    for (MeshRenderer* renderer : Shown::Here().Meshes)
        if ((layers >> renderer->Self().Layer() & 1) != 0 && hides(renderer) && renderer->Box().Overlaps(around) &&
            !(except && renderer->Self().IsBelow(*except)))
            _things.push_back({renderer, nullptr, nullptr});
}

/// All other materials are transparent.
bool DrawnThings::hides(const MeshRenderer* renderer) const
{
    return renderer && renderer->Mesh && renderer->Material &&
           (renderer->Material->Blend == Material::Blending::None ||
            (CountsFaded && FadedThings::IsFaded(*renderer->Material)));
}

bool DrawnThings::Thing::Stops(const Vector3& from, const Vector3& to, bool alsoFromBehind, Hit& hit) const
{
    const MeshRenderer& renderer = *Renderer;
    const Matrix& at = renderer.Self().Drawn();
    return Stops(at, renderer.Mesh->Box().Transformed(at), from, to, alsoFromBehind, hit);
}

bool DrawnThings::Thing::Stops(const Matrix& at, const Bounds& box, const Vector3& from, const Vector3& to,
                               bool alsoFromBehind, Hit& hit) const
{
    Line line{.From = from, .Way = to - from, .Share = hit.Share};
    if (!meets(box, line))
        return false;
    MeshRenderer* renderer = Renderer.Get();
    // Looked up again if the renderer has been given another mesh.
    if (!Shape || Of != renderer->Mesh.get())
        Shape = App::Current().Kept<Cache>().ShapeOf(renderer->Mesh), Of = renderer->Mesh.get();
    const bool hasBothSides = renderer->Material->BothSides;
    const Matrix toLocal = at.Inverse();
    // Way is not normalised after the transformation, so a share means the same in both spaces. At
    // scale 2, a way of 10 becomes 5, and a hit at 4 in the world lies at 2 here: 0.4 either way.
    line.From = toLocal.Point(from), line.Way = toLocal.Direction(to - from);
    line.AlsoFromBehind = alsoFromBehind || hasBothSides;
    Shape->Meet(line);
    if (line.Share >= hit.Share)
        return false;
    // The normal is built from the edges in the world, which keeps it right under uneven scaling.
    // It is turned towards the start of the line, and its length is not 1.
    const Vector3 normal = Cross(at.Direction(line.Edges[0]), at.Direction(line.Edges[1]));
    hit = {renderer, line.Share, line.IsFromBehind && !hasBothSides, Dot(normal, to - from) > 0 ? -normal : normal};
    return true;
}

DrawnThings::Hit DrawnThings::First(const Vector3& from, const Vector3& to, bool alsoFromBehind) const
{
    Hit hit;
    // Checked again, because a renderer may have gone or changed its material since Gather. The
    // shared hit makes each thing count only if it is nearer than those before.
    for (const Thing& thing : _things)
        if (hides(thing.Renderer.Get()))
            thing.Stops(from, to, alsoFromBehind, hit);
    return hit;
}

bool DrawnThings::AddAll(const Vector3& from, const Vector3& to, std::vector<MeshRenderer*>& into) const
{
    bool isAny = false;
    // A fresh hit for each thing, so those behind another are found too. The result is true even
    // if all of them were in the list already.
    for (const Thing& thing : _things)
        if (Hit hit; hides(thing.Renderer.Get()) && thing.Stops(from, to, false, hit))
        {
            isAny = true;
            if (std::ranges::find(into, hit.Who) == into.end())
                into.push_back(hit.Who);
        }
    return isAny;
}

void DrawnThings::EachBetween(const Vector3& from, std::span<const Vector3> to,
                              const std::function<void(size_t, const Hit&)>& visit) const
{
    // Things are the outer loop so that the matrix and the box are worked out once for each. One
    // target can therefore be visited several times, in no order of distance.
    for (const Thing& thing : _things)
    {
        const MeshRenderer* renderer = thing.Renderer.Get();
        if (!hides(renderer))
            continue;
        const Matrix& at = renderer->Self().Drawn();
        const Bounds box = renderer->Mesh->Box().Transformed(at);
        for (size_t i = 0; i < to.size(); ++i)
            if (Hit hit; thing.Stops(at, box, from, to[i], false, hit))
                visit(i, hit);
    }
}

DrawnThings DrawnThings::Those(const Bounds& within, uint32_t layers) const
{
    DrawnThings few;
    few.CountsFaded = CountsFaded;
    // Chooses only from what Gather has found, and copies any shapes already looked up.
    std::ranges::copy_if(_things, std::back_inserter(few._things),
                         [&](const Thing& thing)
                         {
                             const MeshRenderer* renderer = thing.Renderer.Get();
                             return renderer && (layers >> renderer->Self().Layer() & 1) != 0 &&
                                    renderer->Box().Overlaps(within);
                         });
    return few;
}

std::vector<MeshRenderer*> DrawnThings::Around(const Vector3& point) const
{
    constexpr float far = 7;
    // The directions are slightly off the axes, because a line along an axis could run along a face.
    const Vector3 ways[] = {{1, 0.04f, 0.03f}, {0.02f, 1, 0.03f}, {0.04f, 0.02f, 1}};
    std::vector<MeshRenderer*> around;
    for (const Vector3& way : ways)
        for (const float side : {far, -far})
        {
            const Hit hit = First(point, point + way * side, true);
            // One line that does not end at the back of a surface is enough to give an empty
            // result. Materials with both sides never count as seen from behind. Otherwise there
            // are six entries, and a renderer can be among them more than once.
            if (!hit.IsFromBehind)
                return {};
            around.push_back(hit.Who);
        }
    return around;
}

} // namespace tarnwick
