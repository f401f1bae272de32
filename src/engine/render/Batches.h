#pragma once
#include "engine/render/Gpu.h"
#include "engine/render/Prepared.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

class Occluder;
class MeshRenderer;

/// The memory layout of SolidVertex.
inline constexpr std::initializer_list<VertexStore::Part> SolidParts{{Ogre::VET_FLOAT3, Ogre::VES_POSITION},
                                                                     {Ogre::VET_UBYTE4_NORM, Ogre::VES_NORMAL},
                                                                     {Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE},
                                                                     {Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES}};

/// What one camera, or the sun, sees.
struct Sight
{
    /// The rows of the matrix from world to clip space: x, y, z, w.
    float Rows[16];
    Vector3 Eye;
    /// For parallel views: the direction towards the eye.
    Vector3 Way;
    bool Parallel = false;
    uint32_t Layers = 0xFFFFFFFFu;
    bool Flares = false;
    /// If true, it sees only objects that cast shadows. Small objects far from the viewer are then replaced by boxes.
    bool Shadow = false;
    Vector3 Viewer;
    /// See QualityLevel.
    float Spares = 1;
    /// The width of a pixel at a distance of one unit.
    float Point = 0;
    std::span<Occluder* const> Occluders;
    /// True if any part of the box may be in the picture.
    bool Sees(const Bounds& box) const { return reaches(box, 1) && !isHidden(box); }
    /// True if the whole box is in the picture.
    bool Holds(const Bounds& box) const { return reaches(box, -1); }

private:
    bool reaches(const Bounds& box, float share) const;
    bool isHidden(const Bounds& box) const;
};

/// Draws thousands of small rigid meshes in a few draw calls. Meshes with the same look share pages. A page is a vertex
/// buffer in which each vertex contains the slot of its object; the matrices and colours of the slots are passed to the
/// shader as values. A moving object only costs its matrix, and a rebuilt one only its own vertices.
class Batches
{
public:
    explicit Batches(Gpu& gpu);

    /// Releases what removed renderers have shown, and the memory that was needed only for that.
    void ForgetRemoved(Shown& shown);
    /// Updates the data of all renderers of the game. Called once per frame.
    void Update(Shown& shown);
    /// The values of the lamps near something, as shaders read them: empty, LampRows rows, or CastingRows rows if any
    /// of the lamps casts shadows.
    using Lamps = std::span<const float>;
    static constexpr size_t LampRows = 12, CastingRows = 18;
    using LampsNear = std::function<Lamps(const Bounds& box, bool isScenery)>;
    /// Determines what is visible, and which lamps light it. The indices are appended to `into`, which all draw calls
    /// of a sight share. Shadows need no lamps.
    void Look(const Sight& sight, std::vector<uint32_t>& into, const LampsNear& lampsNear = {});
    /// Call this after Look. Makes the driver finish all shaders that a level may need, once. It does this when a
    /// shader is first used, which takes half a frame. That should happen in the first picture, not in the middle of a
    /// fight.
    void Prepare(const Sight& sight);
    /// The parts of a picture, in the order in which they are drawn. Large solid objects cover most of it with few
    /// triangles, so a software rasteriser paints them and the sky while it processes the many small ones.
    enum class Share
    {
        Large,
        Small,
        Transparent
    };
    /// Call this after Look.
    void Draw(const Sight& sight, Share share);

    /// Draws one mesh in many places, for this frame only.
    void AddCrowd(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material,
                  std::span<const Matrix> places, int layer);
    void ForgetCrowds();

    /// Whether the sun casts shadows, and whether any lamp may cast some.
    bool Shadowed = false, LampsCast = false;
    bool SoftShadows = false;
    /// Game time. It determines how far scrolling textures have moved, and when unused memory is freed.
    double Now = 0;

private:
    /// The properties that pieces must have in common to be drawn together.
    struct Style
    {
        std::string Shader;
        DrawState State;
        /// True if shadows fall on the pieces. Looking them up is the most expensive part of a pixel.
        bool Receives = true;
        /// Only set for materials with a texture.
        std::shared_ptr<Material> Pictured;
        Batches::Share Share = Batches::Share::Small;
        bool IsLit() const { return Shader != "Unlit" && Shader != "Shield"; }
        bool operator==(const Style&) const = default;
    };
    struct Piece
    {
        std::shared_ptr<Mesh> Shape;
        std::shared_ptr<Material> Look;
        int MeshVersion = 0, UvVersion = 0, LookVersion = 0;
        int Page = -1, Slot = 0;
        uint32_t First = 0, Room = 0;
        uint32_t Layer = 1;
        bool Casts = true, Receives = true, IsLarge = false;
        Matrix At;
        Bounds Box;
    };
    /// The vertices of a mesh for every slot.
    struct Copies
    {
        int Version = 0, UvVersion = 0;
        /// The number of vertices for one slot.
        uint32_t Each = 0;
        /// True if no crowd has used them since the last check.
        bool IsIdle = false;
        VertexStore Vertices{SolidParts, false};
    };
    /// Visible pieces of a page that are lit by the same lamps.
    struct LitGroup
    {
        std::array<float, CastingRows * 4> Lamps;
        size_t Rows = 0;
        uint32_t IndexCount = 0;
    };
    struct Page
    {
        Page(const Style& style, size_t slots)
            : Look(style), Vertices(SolidParts, false), Pieces(slots, -1), Rows(slots * Gpu::RowsPerSlot * 4)
        {
        }
        Style Look;
        VertexStore Vertices;
        /// If set, all pieces of the page show this mesh, and the page has no vertices of its own.
        std::shared_ptr<Copies> Common;
        const VertexStore& Drawn() const { return Common ? Common->Vertices : Vertices; }
        /// Indices of the pieces, by slot.
        std::vector<int> Pieces;
        std::vector<float> Rows;
        int Count = 0;
        uint32_t Used = 0;
        /// True if most of the page was unused at the last check, because pieces had been removed.
        bool IsSparse = false;
        // The part of the page that is visible in the current sight.
        uint32_t FirstIndex = 0, IndexCount = 0;
        /// They follow one another in the indices.
        std::vector<LitGroup> Groups;
        /// Pages with a lower rank are drawn first.
        float Rank = 0;
    };
    /// A visible piece of a page.
    struct Near
    {
        float Rank;
        int Piece;
        size_t Group = 0;
        auto operator<=>(const Near&) const = default;
    };
    struct Crowd
    {
        std::shared_ptr<Mesh> Shape;
        std::shared_ptr<Material> Look;
        std::vector<Matrix> Places;
        uint32_t Layer = 0;
    };
    struct CrowdDraw
    {
        const Crowd* Of;
        const VertexStore* Vertices;
        uint32_t FirstIndex, IndexCount;
        /// Indices into _crowdRows.
        size_t FirstValue, ValueCount;
    };

    Style styleOf(const std::shared_ptr<Material>& material, bool receives, bool isLarge) const;
    static void writeLook(const Material& material, float* rows);
    void forgetIdle();
    void takeLeaves(Shown& shown);
    void leave(Piece& piece);
    void place(int index);
    /// Puts a mesh into _staging, as it is stored for this slot.
    void stage(const std::shared_ptr<Mesh>& mesh, int slot);
    void write(Page& page, Piece& piece);
    std::shared_ptr<Copies> copiesOf(const std::shared_ptr<Mesh>& mesh);
    void repack(Page& page, uint32_t room);
    /// The number of vertices reserved by the page's pieces.
    uint32_t taken(const Page& page) const;
    void groupByLamps(Page& page, const LampsNear& lampsNear);
    void lookAtCrowds(const Sight& sight, std::vector<uint32_t>& into);
    void use(const Style& style, const Sight& sight, size_t lampRows);
    void drawCrowds(const Sight& sight, Share share);

    Gpu& _gpu;
    const std::shared_ptr<Material> _plain = std::make_shared<Material>(), _pictured = std::make_shared<Material>();
    std::vector<Piece> _pieces;
    std::vector<int> _freePieces;
    struct Kept
    {
        std::weak_ptr<Mesh> Of;
        bool IsIdle = false;
    };
    std::vector<Kept> _prepared;
    double _lookedAt = 0;
    std::vector<std::unique_ptr<Page>> _pages;
    std::vector<Page*> _order;
    std::vector<Near> _near;
    /// Only the first _crowdCount entries are in use. The others keep their memory for the next frame.
    std::vector<Crowd> _crowds;
    size_t _crowdCount = 0;
    std::vector<CrowdDraw> _crowdDraws;
    std::vector<float> _crowdRows;
    /// The places of a crowd that are completely inside the picture, and those that are cut by its edge.
    std::vector<const Matrix*> _whole, _cut;
    std::map<std::weak_ptr<Mesh>, std::shared_ptr<Copies>, std::owner_less<>> _copies;
    std::vector<SolidVertex> _staging;
    /// For no shadows, hard ones, soft ones, and for reduced quality; then the same four with lamps that cast shadows.
    bool _isPrepared[8] = {};
};

} // namespace tarnwick
