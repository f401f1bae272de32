#include "engine/render/Batches.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Occluder.h"
#include <unordered_set>

namespace tarnwick
{

namespace
{
/// The number of vertices that a page holds before the next one is started, and its initial capacity. On a phone, where
/// pages have few slots, they stay small enough to be copied when one piece changes.
constexpr uint32_t pageRoom = 49152, firstRoom = 4096;
/// Beyond this distance, the shadow of a hand looks the same as that of a box.
constexpr float plainShadows = 17.5f;
constexpr float smallPiece = 3, largePiece = 8;
/// Beyond this distance, a voxel is only one or two pixels in size, for a field of view of 90 degrees. For a mesh of
/// twice the size, that is at twice the distance.
constexpr float plainColours = 16;
/// Beyond this many times its own size, a voxel is the size of a pixel, for the same field of view. Enlarged models are
/// exempt, because they are meant to be looked at from afar.
constexpr float farVoxels = 300, enlarged = 1.2f;
/// The corners of a mesh's bounding box are stored after its own vertices. The bits of a corner's index tell whether x,
/// y and z are at the maximum.
constexpr uint32_t boxCorners = 8;
constexpr uint32_t boxSides[6][4] = {{1, 3, 7, 5}, {0, 4, 6, 2}, {2, 6, 7, 3},
                                     {0, 1, 5, 4}, {4, 5, 7, 6}, {0, 2, 3, 1}};

float scaleOf(const Matrix& at) { return std::max({at.X.Length(), at.Y.Length(), at.Z.Length()}); }

/// Writes a matrix to the first three rows of a slot.
void writePose(const Matrix& at, float* rows)
{
    for (int axis = 0; axis < 3; ++axis)
        for (const Vector3* column : {&at.X, &at.Y, &at.Z, &at.Origin})
            *rows++ = (*column)[axis];
}
} // namespace

Batches::Batches(Gpu& gpu) : _gpu(gpu)
{
    _pictured->SetTexture("_MainTex", Texture::Make(4, 4, nullptr));
    _gpu.Of(_pictured->Texture());
}

/// True if the centre of the box, extended by this share of its half size, is inside all edges of the view.
bool Sight::reaches(const Bounds& box, float share) const
{
    Vector3 centre = box.Centre(), half = box.Extents();
    for (int axis = 0; axis < 3; ++axis)
        for (float sign : {1.0f, -1.0f})
        {
            // Inside means w ± x >= 0, and so on.
            const float* row = Rows + axis * 4;
            const float* w = Rows + 12;
            Vector3 normal(w[0] + sign * row[0], w[1] + sign * row[1], w[2] + sign * row[2]);
            float reach = std::abs(normal.X) * half.X + std::abs(normal.Y) * half.Y + std::abs(normal.Z) * half.Z;
            if (Dot(normal, centre) + w[3] + sign * row[3] + share * reach < 0)
                return false;
        }
    return true;
}

bool Sight::isHidden(const Bounds& box) const
{
    return std::ranges::any_of(Occluders, [&](const Occluder* occluder) { return occluder->Hides(box, Eye); });
}

Batches::Style Batches::styleOf(const std::shared_ptr<Material>& material, bool receives, bool isLarge) const
{
    const std::shared_ptr<Material>& look = material ? material : _plain;
    Style style;
    style.Shader = look->Shader;
    style.Receives = receives && style.IsLit();
    style.State.Blend = look->Blend;
    style.State.BothSides = look->BothSides;
    style.State.DepthWrite = look->Blend == Material::Blending::None;
    style.Share = !style.State.DepthWrite                ? Share::Transparent
                  : isLarge || style.Shader == "Scenery" ? Share::Large
                                                         : Share::Small;
    if (look->Texture())
        style.Pictured = look;
    return style;
}

void Batches::writeLook(const Material& material, float* rows)
{
    auto put = [&](int row, const Colour& colour, float last)
    {
        float* at = rows + row * 4;
        at[0] = colour.R, at[1] = colour.G, at[2] = colour.B, at[3] = last;
    };
    if (material.Shader == "Voxel")
    {
        const float glow = material.Number("_GlowAmount");
        put(3, material.Colour("_Tint"), material.Number("_BeyondFog") > 0 ? -std::max(glow, 0.001f) : glow);
        // Keeps the given brightness and the hue as it appears on the screen, where colours are the square root of
        // light.
        const Colour shine = material.Colour("_EmissionColor", Colour(0, 0, 0));
        const float most = std::max({shine.R, shine.G, shine.B, 0.001f});
        put(4, {material.Number("_deform"), shine.R * shine.R / most, shine.G * shine.G / most},
            shine.B * shine.B / most);
        return;
    }
    const Colour colour = material.Colour("_Color");
    put(3, colour,
        material.Blend == Material::Blending::None && material.Shader == "Scenery"
            ? Clamp01(material.Number("_Metallic"))
            : colour.A * material.Number("_AllPower", 1));
    if (material.Shader == "Shield")
    {
        const Colour struck = material.Colour("_Struck", Colour(0.5f, 0.5f, 0.5f, 0));
        return put(4, struck, struck.A);
    }
    put(4, material.Colour("_EmissionColor", Colour(0, 0, 0)), Clamp01(material.Number("_Glossiness", 0.3f)));
}

void Batches::leave(Piece& piece)
{
    if (piece.Page < 0)
        return;
    Page& page = *_pages[static_cast<size_t>(piece.Page)];
    page.Pieces[static_cast<size_t>(piece.Slot)] = -1;
    if (--page.Count == 0)
        page.Used = 0, page.Look = Style(), page.Common = nullptr; // free for any look
    piece.Page = -1;
}

void Batches::stage(const std::shared_ptr<Mesh>& mesh, int slot)
{
    const Prepared& ready = Prepared::Of(mesh);
    _staging.assign(ready.Vertices.begin(), ready.Vertices.end());
    const Bounds& box = mesh->Box();
    for (uint32_t corner = 0; corner < boxCorners; ++corner)
        _staging.push_back({{corner & 1 ? box.Max.X : box.Min.X, corner & 2 ? box.Max.Y : box.Min.Y,
                             corner & 4 ? box.Max.Z : box.Min.Z}});
    for (SolidVertex& vertex : _staging)
        vertex.Slot = static_cast<uint8_t>(slot);
}

void Batches::write(Page& page, Piece& piece)
{
    if (page.Common)
        return;
    stage(piece.Shape, piece.Slot);
    page.Vertices.Write(piece.First, _staging.size(), _staging.data());
}

std::shared_ptr<Batches::Copies> Batches::copiesOf(const std::shared_ptr<Mesh>& mesh)
{
    std::shared_ptr<Copies>& copies = _copies[mesh];
    if (copies && copies->Version == mesh->Version() && copies->UvVersion == mesh->UvVersion())
        return copies;
    copies = std::make_shared<Copies>(); // pages may still show the previous ones
    copies->Version = mesh->Version(), copies->UvVersion = mesh->UvVersion();
    copies->Each = static_cast<uint32_t>(Prepared::Of(mesh).Vertices.size()) + boxCorners;
    const int slots = _gpu.SlotCount();
    copies->Vertices.Reserve(copies->Each * static_cast<size_t>(slots));
    for (int slot = 0; slot < slots; ++slot)
    {
        stage(mesh, slot);
        copies->Vertices.Write(copies->Each * static_cast<size_t>(slot), _staging.size(), _staging.data());
    }
    return copies;
}

uint32_t Batches::taken(const Page& page) const
{
    uint32_t sum = 0;
    for (int piece : page.Pieces)
        sum += piece >= 0 ? _pieces[static_cast<size_t>(piece)].Room : 0;
    return sum;
}

void Batches::repack(Page& page, uint32_t room)
{
    page.Vertices.Reserve(room);
    page.Used = 0;
    for (int index : page.Pieces)
        if (index >= 0)
        {
            Piece& piece = _pieces[static_cast<size_t>(index)];
            piece.First = page.Used;
            page.Used += piece.Room;
            write(page, piece);
        }
}

void Batches::place(int index)
{
    Piece& piece = _pieces[static_cast<size_t>(index)];
    if (!piece.Shape->Ready)
        _prepared.push_back({piece.Shape});
    const Prepared& ready = Prepared::Of(piece.Shape);
    const auto need = static_cast<uint32_t>(ready.Vertices.size()) + boxCorners;
    const Style style = styleOf(piece.Look, piece.Receives, piece.IsLarge);
    // Large levels repeat a few meshes thousands of times. If a mesh would fill whole pages, they share its vertices.
    const std::shared_ptr<Copies> common = piece.Shape.use_count() > _gpu.SlotCount() ? copiesOf(piece.Shape) : nullptr;
    if (piece.Page >= 0)
        if (const Page& page = *_pages[static_cast<size_t>(piece.Page)];
            need > piece.Room || !(page.Look == style) || page.Common != common)
            leave(piece);
    if (piece.Page >= 0)
    {
        write(*_pages[static_cast<size_t>(piece.Page)], piece);
        return;
    }
    // Cutting makes meshes grow a little, but only those that were built at runtime.
    piece.Room = piece.Shape->Path.empty() && !common ? need + need / 4 + 8 : need;
    int found = -1;
    for (size_t p = _pages.size(); p-- > 0 && found < 0;)
    {
        Page& page = *_pages[p];
        if ((page.Count > 0 && !(page.Look == style && page.Common == common)) ||
            page.Count == static_cast<int>(page.Pieces.size()))
            continue;
        if (!common && page.Used + piece.Room > page.Vertices.Room())
        {
            const uint32_t all = taken(page) + piece.Room;
            if (page.Count > 0 && all > pageRoom)
                continue;
            // No more than a page full of such pieces needs.
            const auto slots = static_cast<uint32_t>(page.Pieces.size());
            const uint32_t whenFull = all / static_cast<uint32_t>(page.Count + 1) * slots;
            repack(page, std::max(all, std::min(std::clamp(whenFull, all + all / 4, all * 2), pageRoom)));
        }
        found = static_cast<int>(p);
    }
    if (found < 0)
    {
        found = static_cast<int>(_pages.size());
        _pages.push_back(std::make_unique<Page>(style, static_cast<size_t>(_gpu.SlotCount())));
        if (!common)
            _pages.back()->Vertices.Reserve(std::max(piece.Room, firstRoom));
    }
    Page& page = *_pages[static_cast<size_t>(found)];
    page.Look = style;
    page.Common = common;
    piece.Page = found;
    piece.Slot = static_cast<int>(std::find(page.Pieces.begin(), page.Pieces.end(), -1) - page.Pieces.begin());
    page.Pieces[static_cast<size_t>(piece.Slot)] = index;
    ++page.Count;
    piece.First = common ? common->Each * static_cast<uint32_t>(piece.Slot) : page.Used;
    page.Used += common ? 0 : piece.Room;
    write(page, piece);
}

/// Frees memory that is not in use. Meshes of templates exist as long as the game, so those that have not been shown
/// for a while lose their prepared data, which is created again when needed. Unused pages free their memory, and one
/// mostly unused page is reduced.
void Batches::forgetIdle()
{
    std::unordered_set<const Mesh*> shown;
    for (const Piece& piece : _pieces)
        shown.insert(piece.Shape.get());
    std::erase_if(_prepared,
                  [&](auto& entry)
                  {
                      const std::shared_ptr<Mesh> mesh = entry.Of.lock();
                      if (!mesh)
                          return true;
                      const bool wasIdle = std::exchange(entry.IsIdle, !shown.contains(mesh.get()));
                      if (!wasIdle || !entry.IsIdle)
                          return false;
                      mesh->Ready.reset();
                      return true;
                  });
    std::erase_if(_copies, [](auto& entry)
                  { return entry.second.use_count() == 1 && std::exchange(entry.second->IsIdle, true); });
    bool hasShrunk = false;
    for (std::unique_ptr<Page>& page : _pages)
        if (page->Count == 0 && page->Vertices.Room() > 0)
            page = std::make_unique<Page>(Style(), static_cast<size_t>(_gpu.SlotCount()));
        else if (const uint32_t needed = taken(*page); page->Count > 0 && !page->Common)
        {
            const bool isSparse = needed * 2 + firstRoom < page->Vertices.Room();
            if (std::exchange(page->IsSparse, isSparse) && isSparse && !std::exchange(hasShrunk, true))
            {
                page->Vertices.Clear();
                repack(*page, needed + needed / 4);
            }
        }
}

void Batches::takeLeaves(Shown& shown)
{
    for (int index : shown.Left)
    {
        leave(_pieces[static_cast<size_t>(index)]);
        _pieces[static_cast<size_t>(index)] = Piece();
        _freePieces.push_back(index);
    }
    shown.Left.clear();
}

void Batches::ForgetRemoved(Shown& shown)
{
    takeLeaves(shown);
    forgetIdle();
}

void Batches::Update(Shown& shown)
{
    constexpr double secondsBetweenLooks = 10;
    if (Now > _lookedAt + secondsBetweenLooks || Now < _lookedAt)
    {
        _lookedAt = Now;
        forgetIdle();
    }
    // Requests the textures of everything in the level, so that they are ready as soon as the camera turns round.
    for (const std::unique_ptr<Page>& page : _pages)
        if (page->Count > 0 && page->Look.Pictured)
            _gpu.Of(page->Look.Pictured->Texture());
    takeLeaves(shown);
    for (MeshRenderer* renderer : shown.Meshes)
    {
        const bool isNew = renderer->_drawnAs < 0;
        if (isNew)
        {
            if (_freePieces.empty())
                _freePieces.push_back(static_cast<int>(_pieces.size())), _pieces.emplace_back();
            renderer->_drawnAs = _freePieces.back();
            _freePieces.pop_back();
        }
        Piece& piece = _pieces[static_cast<size_t>(renderer->_drawnAs)];
        // A renderer that is about to be destroyed makes room at once for its replacement.
        if (!renderer->Mesh || renderer->Mesh->IsEmpty() || renderer->IsDoomed())
        {
            leave(piece);
            piece.Shape = nullptr;
            continue;
        }
        const Mesh& mesh = *renderer->Mesh;
        const int lookVersion = renderer->Material ? renderer->Material->Version() : 0;
        bool reshaped =
            piece.Shape != renderer->Mesh || piece.MeshVersion != mesh.Version() || piece.UvVersion != mesh.UvVersion();
        const bool repainted = piece.Look != renderer->Material || piece.LookVersion != lookVersion ||
                               piece.Receives != renderer->ReceivesShadows;
        if (reshaped || repainted)
        {
            piece.Shape = renderer->Mesh, piece.MeshVersion = mesh.Version(), piece.UvVersion = mesh.UvVersion();
            piece.Look = renderer->Material, piece.LookVersion = lookVersion,
            piece.Receives = renderer->ReceivesShadows;
            piece.IsLarge = mesh.Box().Size().Length() * scaleOf(renderer->Self().Drawn()) > largePiece;
            // A picture created while drawing would replace the shadow map or the current render target.
            if (piece.Look && piece.Look->Texture())
                _gpu.Of(piece.Look->Texture());
            if (reshaped ||
                !(_pages[static_cast<size_t>(piece.Page)]->Look == styleOf(piece.Look, piece.Receives, piece.IsLarge)))
            {
                place(renderer->_drawnAs);
                reshaped = true; // it may be in another slot now
            }
        }
        piece.Casts = renderer->CastsShadows;
        piece.Layer = 1u << renderer->Self().Layer();
        const Matrix& at = renderer->Self().Drawn();
        float* rows =
            &_pages[static_cast<size_t>(piece.Page)]->Rows[static_cast<size_t>(piece.Slot * Gpu::RowsPerSlot * 4)];
        if (reshaped || !(piece.At == at))
        {
            piece.At = at;
            piece.Box = mesh.Box().Transformed(at);
            writePose(at, rows);
        }
        if (reshaped || repainted)
            writeLook(piece.Look ? *piece.Look : *_plain, rows);
    }
}

namespace
{
/// Determines which sides of an axis-aligned mesh may be visible, no matter how it is stretched, sheared or flattened.
class Facing
{
public:
    Facing(const Matrix& at, const Sight& sight) : _at(at), _sight(sight)
    {
        const Vector3 away = sight.Parallel ? sight.Way : sight.Eye - at.Origin, across = Cross(at.Y, at.Z);
        const float volume = Dot(across, at.X);
        Mirrored = volume < 0;
        _eye = Vector3(Dot(away, across), Dot(away, Cross(at.Z, at.X)), Dot(away, Cross(at.X, at.Y))) *
               (Mirrored ? -1.0f : 1.0f);
        _unit = sight.Parallel ? 0 : std::abs(volume);
    }
    /// True if a triangle that faces along `normal`, at `lowest` or above, may be visible. See Prepared.
    bool Shows(const Vector3& normal, float lowest) const { return Dot(normal, _eye) > lowest * _unit; }
    /// True if any part of a side may be in the picture.
    bool Reaches(const Prepared::Side& side) const
    {
        return side.Box.IsEmpty() || _sight.Sees(side.Box.Transformed(_at));
    }
    /// Returns the width of a pixel in units of the mesh, at the nearest point of a side.
    float PointAt(const Prepared::Side& side) const
    {
        if (_sight.Spares <= 1 || _sight.Parallel)
            return 0;
        const float away = side.Box.IsEmpty()
                               ? Distance(_at.Origin, _sight.Eye)
                               : Distance(side.Box.Transformed(_at).ClosestPoint(_sight.Eye), _sight.Eye);
        return away * _sight.Spares * _sight.Point / scaleOf(_at);
    }
    bool Mirrored;
    /// If true, tiles cannot be merged, because each has its own picture.
    bool IsPictured = false;

private:
    const Matrix& _at;
    const Sight& _sight;
    /// In the mesh's own space, multiplied by _unit.
    Vector3 _eye;
    float _unit;
};

using Detail = Prepared::Detail;

/// Appends the triangles of a mesh that may face the camera, with the requested level of detail if available. A side is
/// only visible if the camera is at least `above` higher than it.
void addFacing(const Prepared& ready, const Facing& facing, uint32_t first, bool all, std::vector<uint32_t>& into,
               Detail detail = Detail::Full, float above = 0)
{
    auto [sides, from] = ready.SidesOf(detail);
    for (const Prepared::Side& side : sides)
    {
        uint32_t end = side.End, begin = std::exchange(from, end);
        if (begin == end || (!all && !facing.Shows(side.Normal, side.Lowest + above)) || !facing.Reaches(side))
            continue;
        if (const float point = facing.PointAt(side); point > 0)
        {
            // First drops the seams between tiles, then anything narrower than a pixel.
            constexpr float seams = 0.14f;
            if (side.Whole && !facing.IsPictured && point > seams)
                begin = side.Whole, end = begin + 6;
            else
                for (size_t i = Prepared::Widths.size(); i-- > 0;)
                    if (point >= Prepared::Widths[i])
                    {
                        begin += side.Narrow[i];
                        break;
                    }
        }
        const size_t before = into.size();
        into.resize(before + end - begin);
        uint32_t* out = into.data() + before;
        const uint32_t* in = ready.Indices.data() + begin;
        for (uint32_t i = 0; i < end - begin; ++i)
            out[i] = in[i] + first;
        if (facing.Mirrored)
            for (uint32_t i = 0; i < end - begin; i += 3)
                std::swap(out[i], out[i + 1]);
    }
}

/// Does the same for the bounding box of a mesh.
void addBox(const Prepared& ready, const Facing& facing, uint32_t first, std::vector<uint32_t>& into)
{
    for (size_t side = 0; side < 6; ++side)
        if (facing.Shows(ready.Sides[side].Normal, 0))
            for (int corner : facing.Mirrored ? std::array{1, 0, 2, 2, 0, 3} : std::array{0, 1, 2, 0, 2, 3})
                into.push_back(first + boxSides[side][corner]);
}
} // namespace

/// Divides the pieces in _near into groups that are lit by the same lamps. Each piece of scenery has its own lamps, so
/// its light does not change when others come into view. Small pieces share theirs, because robots have too many.
void Batches::groupByLamps(Page& page, const LampsNear& lampsNear)
{
    const auto boxOf = [&](const Near& near) -> const Bounds& { return _pieces[static_cast<size_t>(near.Piece)].Box; };
    const bool isScenery = page.Look.Share != Share::Small;
    const auto groupFor = [&](const Bounds& box)
    {
        Lamps lamps = lampsNear(box, isScenery);
        if (!page.Look.Receives)
            lamps = lamps.first(std::min(lamps.size(), LampRows * 4));
        // Transparent pieces have to stay in their order.
        const size_t first = page.Look.State.DepthWrite || page.Groups.empty() ? 0 : page.Groups.size() - 1;
        for (size_t i = first; i < page.Groups.size(); ++i)
            if (std::ranges::equal(lamps, std::span(page.Groups[i].Lamps).first(page.Groups[i].Rows * 4)))
                return i;
        LitGroup& group = page.Groups.emplace_back();
        std::ranges::copy(lamps, group.Lamps.begin());
        group.Rows = lamps.size() / 4;
        return page.Groups.size() - 1;
    };
    page.Groups.clear();
    if (!isScenery)
    {
        Bounds all;
        for (const Near& near : _near)
            all.Add(boxOf(near));
        groupFor(all);
        return;
    }
    for (Near& near : _near)
        near.Group = groupFor(boxOf(near));
    std::ranges::stable_sort(_near, {}, &Near::Group);
}

void Batches::Look(const Sight& sight, std::vector<uint32_t>& into, const LampsNear& lampsNear)
{
    constexpr float never = 1e6f; // in a parallel view, distant objects are as large as near ones
    const float zoom = sight.Parallel ? never : Vector3(sight.Rows[4], sight.Rows[5], sight.Rows[6]).Length();
    _order.clear();
    for (const std::unique_ptr<Page>& page : _pages)
    {
        page->FirstIndex = static_cast<uint32_t>(into.size());
        page->Rank = 0;
        const bool solid = page->Look.State.Blend == Material::Blending::None;
        if (sight.Shadow && !solid)
        {
            page->IndexCount = 0;
            continue;
        }
        _near.clear();
        for (int index : page->Pieces)
        {
            if (index < 0)
                continue;
            const Piece& piece = _pieces[static_cast<size_t>(index)];
            if (!(piece.Layer & sight.Layers) || (sight.Shadow && !piece.Casts) || !sight.Sees(piece.Box))
                continue;
            // Solid pieces are sorted by their far end, so that a floor comes after the objects on it.
            const float away = Distance(piece.Box.Centre(), sight.Eye);
            _near.push_back({solid ? away + piece.Box.Extents().Length() : -away, index});
        }
        if (!sight.Shadow)
            std::sort(_near.begin(), _near.end());
        // Pieces that are cut by the picture's edge come last, because a software driver takes a slower path for
        // hundreds of triangles around them.
        if (solid)
            std::stable_partition(_near.begin(), _near.end(),
                                  [&](const Near& near)
                                  { return sight.Holds(_pieces[static_cast<size_t>(near.Piece)].Box); });
        if (lampsNear && page->Look.IsLit() && !_near.empty())
            groupByLamps(*page, lampsNear);
        else
            page->Groups.assign(1, {});
        for (const auto& [rank, index, group] : _near)
        {
            const size_t before = into.size();
            const Piece& piece = _pieces[static_cast<size_t>(index)];
            const Prepared& ready = Prepared::Of(piece.Shape);
            Facing facing(piece.At, sight);
            facing.IsPictured = page->Look.Pictured != nullptr;
            // Uses the mesh's own box, because the one in world space grows when it rotates.
            const float scale = scaleOf(piece.At);
            const float size = piece.Shape->Box().Size().Length();
            const float away = Distance(piece.At.Origin, sight.Shadow ? sight.Viewer : sight.Eye);
            const bool spares = sight.Spares > 1;
            const float seems = away * sight.Spares, far = farVoxels * zoom * ready.Grain * scale;
            const bool isFar = sight.Shadow ? away > plainShadows : (scale < enlarged || spares) && seems > far;
            if (sight.Shadow && ready.FollowsAxes() && size * scale < smallPiece && isFar)
                addBox(ready, facing, piece.First + static_cast<uint32_t>(ready.Vertices.size()), into);
            else
            {
                const bool isPlain =
                    sight.Shadow ||
                    (size < smallPiece && away * std::sqrt(sight.Spares) > plainColours * zoom * std::max(1.0f, scale));
                addFacing(ready, facing, piece.First, page->Look.State.BothSides, into,
                          facing.IsPictured && !sight.Shadow   ? Detail::Full
                          : isFar && spares && seems > 2 * far ? Detail::Coarse
                          : isFar && ready.Grain > 0           ? Detail::Far
                          : isPlain                            ? Detail::Plain
                                                               : Detail::Full);
            }
            page->Groups[group].IndexCount += static_cast<uint32_t>(into.size() - before);
            page->Rank += rank / static_cast<float>(_near.size());
        }
        page->IndexCount = static_cast<uint32_t>(into.size()) - page->FirstIndex;
        if (page->IndexCount > 0)
            _order.push_back(page.get());
    }
    // Near pages come first, because they hide distant ones before those cost anything. Transparent pages need the
    // opposite order.
    std::sort(_order.begin(), _order.end(),
              [](const Page* a, const Page* b)
              {
                  if (a->Look.Share != b->Look.Share)
                      return a->Look.Share < b->Look.Share;
                  const bool isSolid = a->Look.State.DepthWrite;
                  if (isSolid && a->Look.Shader != b->Look.Shader)
                      return a->Look.Shader < b->Look.Shader; // "Scenery", then "Voxel"
                  if (isSolid && a->Look.Receives != b->Look.Receives)
                      return a->Look.Receives;
                  return a->Rank < b->Rank;
              });
    _crowdDraws.clear();
    _crowdRows.clear();
    if (!sight.Shadow)
        lookAtCrowds(sight, into);
}

void Batches::use(const Style& style, const Sight& sight, size_t lampRows)
{
    if (sight.Shadow)
    {
        _gpu.Use(_gpu.Shader("Shadow"), {.BothSides = style.State.BothSides});
        return;
    }
    std::string options;
    const bool isUnlit = !style.IsLit(), casts = lampRows > LampRows;
    if (Shadowed && style.Receives)
        options = " SHADOWS";
    if (SoftShadows && (casts || !options.empty()))
        options += " SOFT";
    if (style.Shader == "Scenery" && sight.Spares > 1)
        options += " CORNERS";
    else if (_gpu.IsSoftware() && style.Shader == "Scenery")
        options += " PASSED";
    for (auto [wanted, word] : {std::pair(lampRows > 0 && !isUnlit, " LAMPS"), std::pair(casts, " CASTING"),
                                std::pair(style.Pictured && !isUnlit, " PICTURE"), std::pair(isUnlit, " PLACED"),
                                std::pair(style.State.Blend == Material::Blending::Mixed, " MIXED"),
                                std::pair(style.State.Blend == Material::Blending::Added, " ADDED")})
        if (wanted)
            options += word;
    _gpu.Use(_gpu.Shader(style.Shader, options), style.State);
    float map[4] = {1, 1, 0, 0};
    if (isUnlit || style.Pictured)
        _gpu.Put(0, style.Pictured ? style.Pictured->Texture() : nullptr);
    if (style.Pictured)
    {
        const Vector2 scale = style.Pictured->TextureScale(), offset = style.Pictured->TextureOffsetAt(Now);
        map[0] = scale.X, map[1] = scale.Y, map[2] = offset.X, map[3] = offset.Y;
    }
    _gpu.Set(Gpu::Extra, map, 1);
}

void Batches::Prepare(const Sight& sight)
{
    bool& isPrepared = _isPrepared[(sight.Spares > 1 ? 3 : !Shadowed ? 0 : SoftShadows ? 2 : 1) + (LampsCast ? 4 : 0)];
    if (isPrepared || _order.empty())
        return;
    isPrepared = true;
    const Page& any = *_order.front();
    const auto draw = [&](const Style& style, size_t lampRows)
    {
        use(style, sight, lampRows);
        _gpu.Draw(any.Drawn(), any.FirstIndex, 3);
    };
    const Rect nowhere;
    _gpu.Clip(&nowhere);
    for (const bool receives : {false, true})
        for (const size_t lampRows : {size_t(0), LampRows, CastingRows})
        {
            if (lampRows == CastingRows && !(receives && LampsCast))
                continue;
            draw({"Voxel", {}, receives, nullptr}, lampRows);
            draw({"Scenery", {}, receives, nullptr}, lampRows);
            draw({"Scenery", {}, receives, _pictured}, lampRows);
        }
    using Blending = Material::Blending;
    for (const Blending blend : {Blending::None, Blending::Mixed, Blending::Added})
        draw({"Unlit", {.Blend = blend, .DepthWrite = blend == Blending::None}, false, nullptr}, 0);
    _gpu.Clip(nullptr);
}

void Batches::drawCrowds(const Sight& sight, Share share)
{
    for (const CrowdDraw& draw : _crowdDraws)
    {
        const Style style = styleOf(draw.Of->Look, false, false);
        if (style.State.DepthWrite != (share == Share::Small))
            continue;
        use(style, sight, 0);
        _gpu.Set(Gpu::Slots, _crowdRows.data() + draw.FirstValue, draw.ValueCount / 4);
        _gpu.Draw(*draw.Vertices, draw.FirstIndex, draw.IndexCount);
    }
}

void Batches::Draw(const Sight& sight, Share share)
{
    if (!sight.Shadow && share != Share::Large)
        drawCrowds(sight, share);
    const Style* used = nullptr;
    size_t usedRows = 0;
    for (const Page* page : _order)
    {
        if (page->Look.Share != share)
            continue;
        if (!sight.Shadow && share == Share::Large && used && used->Shader == "Scenery" &&
            page->Look.Shader != "Scenery")
            _gpu.Paint();
        uint32_t first = page->FirstIndex;
        for (const LitGroup& group : page->Groups)
        {
            if (group.IndexCount == 0)
                continue;
            if (!used || group.Rows != usedRows || !(*used == page->Look))
                use(page->Look, sight, group.Rows);
            used = &page->Look, usedRows = group.Rows;
            if (group.Rows > 0)
                _gpu.Set(Gpu::Lamps, group.Lamps.data(), group.Rows);
            _gpu.Set(Gpu::Slots, page->Rows.data(), page->Rows.size() / 4);
            _gpu.Draw(page->Drawn(), first, group.IndexCount);
            first += group.IndexCount;
        }
    }
}

void Batches::AddCrowd(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material,
                       std::span<const Matrix> places, int layer)
{
    if (!mesh || mesh->IsEmpty() || places.empty())
        return;
    if (_crowdCount == _crowds.size())
        _crowds.emplace_back();
    Crowd& crowd = _crowds[_crowdCount++];
    crowd.Shape = mesh;
    crowd.Look = material;
    crowd.Places.assign(places.begin(), places.end());
    crowd.Layer = 1u << layer;
}

void Batches::ForgetCrowds()
{
    for (; _crowdCount > 0; --_crowdCount)
        _crowds[_crowdCount - 1].Shape = nullptr, _crowds[_crowdCount - 1].Look = nullptr;
}

void Batches::lookAtCrowds(const Sight& sight, std::vector<uint32_t>& into)
{
    // Leaves out sides that are seen at such a flat angle that they are narrower than half a pixel, or than two and a
    // half pixels at reduced quality.
    const float halfPointsAcross = sight.Spares > 1 ? 144 : 720;
    const float zoom = sight.Parallel ? 0 : Vector3(sight.Rows[4], sight.Rows[5], sight.Rows[6]).Length();
    const auto slots = static_cast<size_t>(_gpu.SlotCount());
    std::erase_if(_copies, [](const auto& entry) { return entry.first.expired(); });
    for (const Crowd& crowd : std::span(_crowds).first(_crowdCount))
    {
        if (!(crowd.Layer & sight.Layers))
            continue;
        const Prepared& ready = Prepared::Of(crowd.Shape);
        const Vector3 size = crowd.Shape->Box().Size();
        const float narrow = std::min({size.X, size.Y, size.Z}) * halfPointsAcross * zoom;
        Copies& copies = *copiesOf(crowd.Shape);
        copies.IsIdle = false;
        float look[Gpu::RowsPerSlot * 4] = {};
        writeLook(crowd.Look ? *crowd.Look : *_plain, look);
        CrowdDraw* draw = nullptr;
        size_t slot = slots;
        // As above, anything that is cut by the edge comes last.
        _whole.clear(), _cut.clear();
        for (const Matrix& at : crowd.Places)
            if (const Bounds box = crowd.Shape->Box().Transformed(at); sight.Sees(box))
                (sight.Holds(box) ? _whole : _cut).push_back(&at);
        _whole.insert(_whole.end(), _cut.begin(), _cut.end());
        for (const Matrix* place : _whole)
        {
            const Matrix& at = *place;
            if (slot == slots)
            {
                _crowdDraws.push_back(
                    {&crowd, &copies.Vertices, static_cast<uint32_t>(into.size()), 0, _crowdRows.size(), 0});
                draw = &_crowdDraws.back();
                slot = 0;
            }
            addFacing(ready, Facing(at, sight), static_cast<uint32_t>(slot) * copies.Each,
                      crowd.Look && crowd.Look->BothSides, into, Detail::Full,
                      narrow > 0 ? SquaredDistance(at.Origin, sight.Eye) / narrow : 0);
            draw->IndexCount = static_cast<uint32_t>(into.size()) - draw->FirstIndex;
            writePose(at, look);
            _crowdRows.insert(_crowdRows.end(), std::begin(look), std::end(look));
            draw->ValueCount += std::size(look);
            ++slot;
        }
    }
}

} // namespace tarnwick
