#pragma once
#include "engine/render/Gpu.h"
#include "engine/render/Prepared.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

class Occluder;
class MeshRenderer;

/// How SolidVertex lies in memory.
inline constexpr std::initializer_list<VertexStore::Part> SolidParts{{Ogre::VET_FLOAT3, Ogre::VES_POSITION},
                                                                     {Ogre::VET_UBYTE4_NORM, Ogre::VES_NORMAL},
                                                                     {Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE},
                                                                     {Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES}};

/// What one camera, or the sun, sees.
struct Sight
{
    /// Clip rows: x, y, z, w.
    float Rows[16];
    Vector3 Eye;
    /// Towards the eye, for parallel views.
    Vector3 Way;
    bool Parallel = false;
    uint32_t Layers = 0xFFFFFFFFu;
    bool Flares = false;
    /// Sees only what casts shadows; those of small things far from the viewer as mere boxes.
    bool Shadow = false;
    Vector3 Viewer;
    /// See QualityLevel.
    float Spares = 1;
    /// How wide a point of the picture is one unit away.
    float Point = 0;
    std::span<Occluder* const> Occluders;
    /// Whether any of it may lie in the picture.
    bool Sees(const Bounds& box) const { return reaches(box, 1) && !isHidden(box); }
    /// Whether all of it does.
    bool Holds(const Bounds& box) const { return reaches(box, -1); }

private:
    bool reaches(const Bounds& box, float share) const;
    bool isHidden(const Bounds& box) const;
};

/// Puts thousands of small rigid meshes into few draws. Meshes of one look share pages: a vertex buffer each, in which
/// every corner names the slot of its object; matrices and colours of the slots go along as values. A moving piece
/// costs its matrix, a rebuilt one its own corners.
class Batches
{
public:
    explicit Batches(Gpu& gpu);

    /// Follows all renderers of the game: once a frame.
    void Update(Shown& shown);
    /// Sorts out what is seen. The indices go to `into`, which all draws of a sight share.
    void Look(const Sight& sight, std::vector<uint32_t>& into);
    /// After Look: lets the driver finish all shaders that a level may need, once. It does so when each first draws,
    /// which takes half a frame, and then it is in the first picture, not in the midst of a fight.
    void Prepare(const Sight& sight);
    /// What shaders read of the lamps near something: nothing, LampRows, or CastingRows where any of them casts
    /// shadows.
    using Lamps = std::span<const float>;
    static constexpr size_t LampRows = 12, CastingRows = 18;
    /// After Look: draws what is solid, or what lets light through.
    void Draw(const Sight& sight, bool solid, const std::function<Lamps(const Bounds& box)>& lampsNear);

    /// One mesh at many places, for this frame.
    void AddCrowd(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material,
                  std::span<const Matrix> places, int layer);
    void ForgetCrowds();

    /// Whether the sun casts shadows, and whether any lamp may.
    bool Shadowed = false, LampsCast = false;
    bool SoftShadows = false;
    /// Game time, by which pictures scroll and things grow old.
    double Now = 0;

private:
    /// What pieces must share to be drawn together.
    struct Style
    {
        std::string Shader;
        DrawState State;
        /// Looking shadows up is the dearest part of a point.
        bool Receives = true;
        /// Only for those with a picture.
        std::shared_ptr<Material> Pictured;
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
        bool Casts = true, Receives = true;
        Matrix At;
        Bounds Box;
    };
    struct Page
    {
        Page(const Style& style, size_t slots)
            : Look(style), Vertices(SolidParts, false), Pieces(slots, -1), Rows(slots * Gpu::RowsPerSlot * 4)
        {
        }
        Style Look;
        VertexStore Vertices;
        /// By slot.
        std::vector<int> Pieces;
        std::vector<float> Rows;
        int Count = 0;
        uint32_t Used = 0;
        /// Whether pieces that are gone had left most of it at the last look.
        bool IsSparse = false;
        // What the present sight sees of it.
        uint32_t FirstIndex = 0, IndexCount = 0;
        /// Lower ones are drawn first.
        float Rank = 0;
        Bounds Seen;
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
        VertexStore* Vertices;
        uint32_t FirstIndex, IndexCount;
        /// Within _crowdRows.
        size_t FirstValue, ValueCount;
    };

    Style styleOf(const std::shared_ptr<Material>& material, bool receives) const;
    static void writeLook(const Material& material, float* rows);
    void forgetIdle();
    void leave(Piece& piece);
    void place(int index);
    void write(Page& page, Piece& piece);
    void repack(Page& page, uint32_t room);
    /// Corners that its pieces have room for.
    uint32_t taken(const Page& page) const;
    void lookAtCrowds(const Sight& sight, std::vector<uint32_t>& into);
    void use(const Style& style, const Sight& sight, size_t lampRows);
    void drawCrowds(const Sight& sight, bool solid);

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
    std::vector<std::pair<float, int>> _near;
    /// The first ones count; the others keep their memory for the next frame.
    std::vector<Crowd> _crowds;
    size_t _crowdCount = 0;
    std::vector<CrowdDraw> _crowdDraws;
    std::vector<float> _crowdRows;
    /// Of a crowd: who lies within the picture, and who is cut by its edge.
    std::vector<const Matrix*> _whole, _cut;
    /// Copies of a mesh, one for each slot.
    struct Copies
    {
        int Version = 0;
        VertexStore Vertices{SolidParts, false};
    };
    std::map<std::shared_ptr<Mesh>, Copies> _crowdMeshes;
    std::vector<SolidVertex> _staging;
    /// Without shadows, with hard ones, with soft ones, and for those who spare; then the same where lamps cast some.
    bool _isPrepared[8] = {};
};

} // namespace tarnwick
