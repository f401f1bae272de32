/*
 * Keeps a sparse map of voxels and the operations that shape and colour it. The shapes walk a box,
 * test each place against a formula, and then fill it or, without a colour, carve it out. The
 * painting methods change the colours of voxels that exist and add none, while JoinUp and Mirror
 * change which places are filled. The map's fixed order by z, y and x makes the seeded painting
 * and the joining repeatable.
 */
#include "tools/voxels/Canvas.h"
#include "engine/base/Random.h"
#include <set>
#include <vector>

namespace tarnwick
{

namespace
{
// Both corners belong to the box, so 0..3 visits four places along an axis. If a low corner lies
// above the high one, nothing is called.
template <class F>
void inBox(const CubelithBox& box, F&& call)
{
    for (int z = box.BottomLeftFront.Z; z <= box.TopRightBack.Z; ++z)
        for (int y = box.BottomLeftFront.Y; y <= box.TopRightBack.Y; ++y)
            for (int x = box.BottomLeftFront.X; x <= box.TopRightBack.X; ++x)
                call(CubelithPoint(x, y, z));
}

/// Distance of a voxel's centre from the middle of the box along an axis, where 1 is the box's face.
float offCentre(const CubelithBox& box, const CubelithPoint& at, int axis)
{
    // The high corner is a voxel index, so its outer face lies one further. For 0..3 the faces are
    // at 0 and 4, and voxel 0 gives (0.5 - 2) / 2 = -0.75. A box one voxel thick gives 0.
    const float low = static_cast<float>(box.BottomLeftFront[axis]),
                end = static_cast<float>(box.TopRightBack[axis] + 1);
    return (static_cast<float>(at[axis]) + 0.5f - (low + end) / 2) / ((end - low) / 2);
}
} // namespace

void Canvas::Set(const CubelithPoint& at, const std::optional<Colour32>& colour)
{
    if (colour)
        Voxels[at] = *colour;
    else
        Voxels.erase(at);
}

// Grows from the first voxel, so the canvas must not be empty. JoinUp and the recipe reader test
// for that first.
CubelithBox Canvas::Bounds() const
{
    CubelithBox box;
    box.BottomLeftFront = box.TopRightBack = Voxels.begin()->first;
    for (const auto& [at, colour] : Voxels)
        for (int axis = 0; axis < 3; ++axis)
        {
            box.BottomLeftFront[axis] = std::min(box.BottomLeftFront[axis], at[axis]);
            box.TopRightBack[axis] = std::max(box.TopRightBack[axis], at[axis]);
        }
    return box;
}

void Canvas::Box(const CubelithBox& box, const std::optional<Colour32>& colour, int round)
{
    inBox(box,
          [&](const CubelithPoint& at)
          {
              // Distances to the nearest face along each axis. On an edge, two of them are small.
              int near[3];
              // With round 2, the places with distances (0, 0), (1, 0) and (0, 1) from an edge are
              // left out, while (1, 1) and (2, 0) stay. In a box one voxel thick that axis counts
              // 0, so round 2 trims two voxels from its whole rim.
              for (int axis = 0; axis < 3; ++axis)
                  near[axis] = std::min(at[axis] - box.BottomLeftFront[axis], box.TopRightBack[axis] - at[axis]);
              if (near[0] + near[1] >= round && near[1] + near[2] >= round && near[2] + near[0] >= round)
                  Set(at, colour);
          });
}

void Canvas::Ball(const CubelithBox& box, const std::optional<Colour32>& colour)
{
    inBox(box,
          [&](const CubelithPoint& at)
          {
              // In a box of 4x4x4 a corner gives 3 * 0.75² = 1.69 and stays out, while the middle
              // of a face gives 0.75² + 2 * 0.25² = 0.69 and is filled.
              if (Vector3(offCentre(box, at, 0), offCentre(box, at, 1), offCentre(box, at, 2)).SquaredLength() <= 1)
                  Set(at, colour);
          });
}

void Canvas::Rod(const CubelithBox& box, const std::optional<Colour32>& colour, int axis)
{
    inBox(box,
          [&](const CubelithPoint& at)
          {
              if (Vector2(offCentre(box, at, (axis + 1) % 3), offCentre(box, at, (axis + 2) % 3)).SquaredLength() <= 1)
                  Set(at, colour);
          });
}

// u and v are positions on the axes that follow the view's axis cyclically: for y, u is z and v is
// x. They are not checked against the box, which limits just the depth.
std::optional<CubelithPoint> Canvas::FirstSeen(const View& from, const CubelithBox& box, int u, int v) const
{
    CubelithPoint at;
    at[(from.Axis + 1) % 3] = u;
    at[(from.Axis + 2) % 3] = v;
    const int low = box.BottomLeftFront[from.Axis], high = box.TopRightBack[from.Axis];
    for (int i = 0; i <= high - low; ++i)
    {
        at[from.Axis] = from.FromHigh ? high - i : low + i;
        if (Has(at))
            return at;
    }
    return {};
}

void Canvas::Paint(const CubelithBox& box, Colour32 colour, const std::optional<View>& from)
{
    if (!from)
        return inBox(box,
                     [&](const CubelithPoint& at)
                     {
                         if (Has(at))
                             Voxels[at] = colour;
                     });
    // Casts one line per column of the box. The search starts at the box's own face, so voxels in
    // front of the box do not hide those inside it.
    const int a = (from->Axis + 1) % 3, b = (from->Axis + 2) % 3;
    for (int u = box.BottomLeftFront[a]; u <= box.TopRightBack[a]; ++u)
        for (int v = box.BottomLeftFront[b]; v <= box.TopRightBack[b]; ++v)
            if (std::optional<CubelithPoint> at = FirstSeen(*from, box, u, v))
                Voxels[*at] = colour;
}

void Canvas::Edges(Colour32 of, Colour32 colour)
{
    // Looks at whether a neighbour exists and not at its colour, so recolouring during the loop
    // cannot influence later voxels.
    auto isOpen = [&](CubelithPoint at, int axis, int way)
    {
        at[axis] += way;
        return !Has(at);
    };
    for (auto& [at, own] : Voxels)
        if (own == of && isOpen(at, 1, 1) &&
            (isOpen(at, 0, 1) || isOpen(at, 0, -1) || isOpen(at, 2, 1) || isOpen(at, 2, -1)))
            own = colour;
}

void Canvas::Speckle(Colour32 of, Colour32 colour, int percent, uint64_t seed)
{
    Random chance(seed);
    // A number is drawn just for voxels of the right colour, in map order, so the same voxels and
    // seed give the same pattern.
    for (auto& [at, own] : Voxels)
        if (own == of && chance.Int(0, 100) < percent)
            own = colour;
}

void Canvas::PaintInside(Colour32 colour, int percent, uint64_t seed)
{
    Random chance(seed);
    // Neighbours on both sides along the three axes must exist in this canvas. Voxels of other
    // parts do not count as cover.
    auto isBetween = [&](const CubelithPoint& at, const CubelithPoint& way) { return Has(at + way) && Has(at - way); };
    for (auto& [at, own] : Voxels)
        if (isBetween(at, {1, 0, 0}) && isBetween(at, {0, 1, 0}) && isBetween(at, {0, 0, 1}) &&
            chance.Int(0, 100) < percent)
            own = colour;
}

void Canvas::JoinUp(const Canvas& taken)
{
    // Pieces hold together by faces. Voxels that touch at an edge or a corner belong to different
    // pieces.
    constexpr CubelithPoint ways[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    const CubelithBox room = Voxels.empty() ? CubelithBox() : Bounds();
    const auto isInRoom = [&](const CubelithPoint& at)
    {
        return at.X >= room.BottomLeftFront.X && at.X <= room.TopRightBack.X && at.Y >= room.BottomLeftFront.Y &&
               at.Y <= room.TopRightBack.Y && at.Z >= room.BottomLeftFront.Z && at.Z <= room.TopRightBack.Z;
    };
    // Largest piece first.
    std::vector<std::vector<CubelithPoint>> pieces;
    std::set<CubelithPoint, Less> seen;
    for (const auto& [start, colour] : Voxels)
    {
        if (!seen.insert(start).second)
            continue;
        std::vector<CubelithPoint>& piece = pieces.emplace_back(1, start);
        // The piece serves as its own queue and grows while it is walked, hence the index instead
        // of an iterator.
        for (size_t i = 0; i < piece.size(); ++i)
            for (const CubelithPoint& way : ways)
                if (const CubelithPoint next = piece[i] + way; Has(next) && seen.insert(next).second)
                    piece.push_back(next);
    }
    std::ranges::stable_sort(pieces, std::greater(), [](const auto& piece) { return piece.size(); });
    for (size_t i = 1; i < pieces.size(); ++i)
    {
        // Finds the shortest way from the piece to the largest one, through free places.
        std::map<CubelithPoint, CubelithPoint, Less> from;
        std::vector<CubelithPoint> reached = pieces[i];
        for (const CubelithPoint& at : reached)
            from.emplace(at, at);
        // Built anew for each piece, since the largest one has grown by the pieces and struts
        // joined before. A later piece may end at one of those.
        const std::set<CubelithPoint, Less> main(pieces[0].begin(), pieces[0].end());
        for (size_t k = 0; k < reached.size(); ++k)
        {
            // A copy, because push_back below may move the elements.
            CubelithPoint at = reached[k];
            if (main.contains(at))
            {
                // Voxels of the loose piece are their own origin in `from`, so following it
                // backwards ends at the voxel where the strut starts.
                CubelithPoint start = at;
                while (from.at(start) != start)
                    start = from.at(start);
                const Colour32 colour = Voxels.at(start);
                // Begins one step before the voxel that was reached, which exists already. If the
                // way crosses a third piece, emplace leaves that voxel and its colour alone.
                for (at = from.at(at); at != start; at = from.at(at))
                    if (Voxels.emplace(at, colour).second)
                        pieces[0].push_back(at);
                pieces[0].insert(pieces[0].end(), pieces[i].begin(), pieces[i].end());
                break;
            }
            // The search spreads evenly from the whole piece, so the first hit is a shortest way.
            // If taken voxels close off every way, the queue runs out and the piece stays loose.
            for (const CubelithPoint& way : ways)
                if (const CubelithPoint next = at + way;
                    isInRoom(next) && !taken.Has(next) && from.emplace(next, at).second)
                    reached.push_back(next);
        }
    }
}

Canvas Canvas::Mirrored(int axis) const
{
    Canvas other;
    for (const auto& [at, colour] : Voxels)
    {
        // The plane lies between -1 and 0, so 0 becomes -1 and 3 becomes -4.
        CubelithPoint place = at;
        place[axis] = -1 - at[axis];
        other.Voxels[place] = colour;
    }
    return other;
}

void Canvas::Mirror(int axis)
{
    // What remains is at 0 or above and its image at -1 or below, so the merge meets no
    // duplicates.
    std::erase_if(Voxels, [axis](const auto& voxel) { return voxel.first[axis] < 0; });
    Voxels.merge(Mirrored(axis).Voxels);
}

} // namespace tarnwick
