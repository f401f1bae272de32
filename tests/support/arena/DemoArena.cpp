/*
 * Builds a stadium scene of jointed voxel robots wholly from the constants and tables here, then
 * poses, damages, draws and measures it. Each robot part starts as a grid of cells that a paint
 * function fills; the cells become one mesh of metal and one of light, hung on a joint. The row
 * number in the table of models ties it together: it finds parents, parts, shared meshes and the
 * joints that move. The constructor makes the materials first, then the robots that use them, then
 * sets the first pose. Robots of one team share meshes until a cut gives a part its own.
 */
#include "tests/support/arena/DemoArena.h"
#include "engine/render/Effects.h"
#include "engine/render/Renderer.h"
#include "voxel/meshing/MeshGenerator.h"

namespace tarnwick
{

namespace
{
// Turns voxels into world units: a torso of 14 by 12 by 9 cells becomes 1.4 by 1.2 by 0.9.
constexpr float voxelSize = 0.1f;
// What a cell holds: nothing, metal in three shades, the team's colour in two, or light.
enum Cell : uint8_t
{
    // The order must match the palette in meshOf, which is indexed by these numbers. Empty has to
    // stay 0, since a new grid is filled with zeros and counts as blank.
    Empty,
    Dark,
    Mid,
    Bright,
    Team,
    TeamDark,
    Shining
};

// Main and Shade colour the Team and TeamDark cells, Light the Shining ones. Main also colours the
// heads of the audience.
struct TeamColours
{
    Colour32 Main, Shade, Light;
};
// There are as many teams as entries in the header's arrays for glow, seats and spectators, so a
// fifth team needs those enlarged as well as the loops and remainders that use 4.
const TeamColours teams[4] = {{{232, 88, 24, 255}, {166, 52, 16, 255}, {255, 170, 60, 255}},
                              {{24, 150, 214, 255}, {14, 92, 150, 255}, {90, 225, 255, 255}},
                              {{222, 40, 84, 255}, {146, 22, 58, 255}, {255, 90, 130, 255}},
                              {{126, 196, 40, 255}, {74, 130, 26, 255}, {190, 255, 90, 255}}};

// One part of a robot: where it hangs, how large its grid is, and how it is painted. Joint is in
// world units, while Size and Pivot count voxels.
struct Model
{
    const char* Name;
    // Row number in the table of models, or -1 for the part that hangs from the robot's root.
    int Parent;
    Vector3 Joint; // in the parent
    CubelithPoint Size;
    // The point of the grid that lies on the joint, and so the point the part turns about.
    Vector3 Pivot; // in voxels
    // Receives a blank grid of exactly Size cells.
    void (*Paint)(std::vector<uint8_t>&, const CubelithPoint&);
};

// Fills a block of cells, with both corners included. What sticks out of the grid is clipped, and
// a block whose end lies before its start paints nothing. Later blocks overwrite earlier ones, so
// the order of calls in the paint functions matters.
void box(std::vector<uint8_t>& cells, const CubelithPoint& size, int x0, int y0, int z0, int x1, int y1, int z1,
         uint8_t cell)
{
    // X runs fastest, then Y, then Z. In a torso of 14 by 12 by 9, cell (1, 2, 3) has the index 1
    // + 14 * (2 + 12 * 3) = 533. Cut uses the same formula.
    for (int z = std::max(0, z0); z <= std::min(z1, size.Z - 1); ++z)
        for (int y = std::max(0, y0); y <= std::min(y1, size.Y - 1); ++y)
            for (int x = std::max(0, x0); x <= std::min(x1, size.X - 1); ++x)
                cells[static_cast<size_t>(x + size.X * (y + size.Y * z))] = cell;
}

void paintTorso(std::vector<uint8_t>& c, const CubelithPoint& s)
{
    // The core leaves a margin of one cell at the sides, front and back, so the blocks below stand
    // out from it. The highest Z is the front.
    box(c, s, 1, 0, 1, s.X - 2, s.Y - 1, s.Z - 2, Dark);
    box(c, s, 0, s.Y - 5, 0, s.X - 1, s.Y - 2, s.Z - 1, Team);
    box(c, s, 0, s.Y - 6, 0, s.X - 1, s.Y - 6, s.Z - 1, TeamDark);
    // Reaches up to row s.Y - 6 and so replaces the middle of the dark team stripe at the front.
    box(c, s, 3, 2, s.Z - 1, s.X - 4, s.Y - 6, s.Z - 1, Mid);
    box(c, s, s.X / 2 - 1, s.Y - 5, s.Z - 1, s.X / 2, s.Y - 4, s.Z - 1, Shining);
    box(c, s, 2, 3, 0, s.X - 3, s.Y - 3, 0, Mid);
    // This column and the next mirror each other: with a width of 14 they stand at x 3 and x 10.
    // They must follow the back plate, which covers the same cells.
    box(c, s, 3, 4, 0, 3, s.Y - 4, 0, Shining);
    box(c, s, s.X - 4, 4, 0, s.X - 4, s.Y - 4, 0, Shining);
}
void paintPelvis(std::vector<uint8_t>& c, const CubelithPoint& s)
{
    box(c, s, 0, 0, 0, s.X - 1, s.Y - 1, s.Z - 1, Dark);
    box(c, s, 2, 0, s.Z - 1, s.X - 3, s.Y - 1, s.Z - 1, TeamDark);
    // Comes last so that the rim also runs across the top of the front panel.
    box(c, s, 0, s.Y - 1, 0, s.X - 1, s.Y - 1, s.Z - 1, Mid);
}
void paintHead(std::vector<uint8_t>& c, const CubelithPoint& s)
{
    // Stops one row below the top, which holds only the cap and the crest painted next.
    box(c, s, 0, 0, 0, s.X - 1, s.Y - 2, s.Z - 1, Mid);
    box(c, s, 1, s.Y - 1, 1, s.X - 2, s.Y - 1, s.Z - 2, Team);
    // The crest is two cells wide and runs the full depth, one cell further than the cap at either
    // end.
    box(c, s, s.X / 2 - 1, s.Y - 1, 0, s.X / 2, s.Y - 1, s.Z - 1, Team);
    box(c, s, 0, s.Y - 3, s.Z - 2, s.X - 1, s.Y - 3, s.Z - 1, Dark);
    // The two eyes lie one row below the dark visor: in a head 8 wide they take x 1 to 2 and x 5
    // to 6.
    box(c, s, 1, s.Y - 4, s.Z - 1, 2, s.Y - 4, s.Z - 1, Shining);
    box(c, s, s.X - 3, s.Y - 4, s.Z - 1, s.X - 2, s.Y - 4, s.Z - 1, Shining);
    box(c, s, 2, 0, s.Z - 1, s.X - 3, 1, s.Z - 1, Dark);
}
// Shared by parts of different sizes, so the blocks follow from the size. A grid 7 high gets its
// ring at row 3 and its bright panel in rows 1 and 2, just below.
void paintLimb(std::vector<uint8_t>& c, const CubelithPoint& s)
{
    box(c, s, 0, 0, 0, s.X - 1, s.Y - 1, s.Z - 1, Dark);
    box(c, s, 0, s.Y / 2, 0, s.X - 1, s.Y / 2, s.Z - 1, Mid);
    box(c, s, 1, 1, s.Z - 1, s.X - 2, s.Y / 2 - 1, s.Z - 1, Bright);
}
void paintArmour(std::vector<uint8_t>& c, const CubelithPoint& s)
{
    box(c, s, 0, 0, 0, s.X - 1, s.Y - 1, s.Z - 1, Team);
    box(c, s, 0, 0, 0, s.X - 1, 0, s.Z - 1, TeamDark);
    box(c, s, 1, s.Y - 1, 1, s.X - 2, s.Y - 1, s.Z - 2, Bright);
    // The back goes last and darkens the full height of that side, including the team colour
    // painted first.
    box(c, s, 0, 0, 0, s.X - 1, s.Y - 1, 0, TeamDark);
}
void paintFoot(std::vector<uint8_t>& c, const CubelithPoint& s)
{
    box(c, s, 0, 0, 0, s.X - 1, s.Y - 1, s.Z - 1, Mid);
    // Painting with Empty carves cells away. In a foot of 6 by 3 by 9 this lowers the front three
    // cells by one row.
    box(c, s, 0, s.Y - 1, s.Z - 3, s.X - 1, s.Y - 1, s.Z - 1, Empty);
    box(c, s, 0, 0, 0, s.X - 1, 0, s.Z - 1, Dark);
    box(c, s, 1, 1, s.Z - 1, s.X - 2, 1, s.Z - 1, Team);
}
void paintSword(std::vector<uint8_t>& c, const CubelithPoint& s)
{
    box(c, s, 1, 0, 1, s.X - 2, 4, s.Z - 2, Dark);
    box(c, s, 0, 4, 0, s.X - 1, 5, s.Z - 1, Bright);
    // The blade is all Shining, so it lands in the mesh of light, while grip and guard stay in the
    // mesh of metal.
    box(c, s, 1, 6, 1, s.X - 2, s.Y - 1, s.Z - 2, Shining);
}

// A parent must stand above its children, because robot() looks it up among the parts made so far.
// Pose also names rows by number, so a row inserted in the middle shifts both the parents and the
// joints it turns. Pivots such as {2, 6, 2} in a grid of 4 by 6 by 4 lie at the top, which lets a
// limb hang from its joint.
const Model models[] = {
    {"Pelvis", -1, {0, 1.15f, 0}, {10, 4, 7}, {5, 0, 3.5f}, paintPelvis},
    {"Torso", 0, {0, 0.4f, 0}, {14, 12, 9}, {7, 0, 4.5f}, paintTorso},
    {"Head", 1, {0, 1.25f, 0.05f}, {8, 7, 8}, {4, 0, 4}, paintHead},
    {"LeftShoulder", 1, {-0.8f, 1.0f, 0}, {6, 6, 7}, {3, 3, 3.5f}, paintArmour},
    {"LeftUpperArm", 3, {0, -0.2f, 0}, {4, 6, 4}, {2, 6, 2}, paintLimb},
    {"LeftLowerArm", 4, {0, -0.6f, 0}, {5, 7, 5}, {2.5f, 7, 2.5f}, paintLimb},
    {"LeftHand", 5, {0, -0.7f, 0}, {4, 4, 4}, {2, 4, 2}, paintArmour},
    {"RightShoulder", 1, {0.8f, 1.0f, 0}, {6, 6, 7}, {3, 3, 3.5f}, paintArmour},
    {"RightUpperArm", 7, {0, -0.2f, 0}, {4, 6, 4}, {2, 6, 2}, paintLimb},
    {"RightLowerArm", 8, {0, -0.6f, 0}, {5, 7, 5}, {2.5f, 7, 2.5f}, paintLimb},
    {"RightHand", 9, {0, -0.7f, 0}, {4, 4, 4}, {2, 4, 2}, paintArmour},
    {"Sword", 10, {0, -0.2f, 0.1f}, {4, 26, 3}, {2, 2, 1.5f}, paintSword},
    {"LeftThigh", 0, {-0.32f, 0.1f, 0}, {5, 6, 6}, {2.5f, 6, 3}, paintLimb},
    {"LeftShin", 12, {0, -0.55f, 0}, {5, 5, 5}, {2.5f, 5, 2.5f}, paintArmour},
    {"LeftFoot", 13, {0, -0.45f, 0}, {6, 3, 9}, {3, 3, 3}, paintFoot},
    {"RightThigh", 0, {0.32f, 0.1f, 0}, {5, 6, 6}, {2.5f, 6, 3}, paintLimb},
    {"RightShin", 15, {0, -0.55f, 0}, {5, 5, 5}, {2.5f, 5, 2.5f}, paintArmour},
    {"RightFoot", 16, {0, -0.45f, 0}, {6, 3, 9}, {3, 3, 3}, paintFoot},
};
constexpr int modelCount = std::size(models);

/// Light and everything else are different materials, so each is a mesh of its own.
std::shared_ptr<Mesh> meshOf(const std::vector<uint8_t>& cells, const CubelithPoint& size, const Vector3& pivot,
                             int team, bool shining)
{
    // The team is not checked here, so callers must pass 0 to 3.
    const TeamColours& colours = teams[team];
    const Colour32 light{colours.Light.R, colours.Light.G, colours.Light.B, 0}; // glows
    // Indexed by Cell. The first entry only keeps the place of Empty, which the loop below skips.
    const Colour32 palette[] = {
        {}, {38, 42, 52, 255}, {66, 73, 88, 255}, {112, 122, 142, 255}, colours.Main, colours.Shade, light};
    std::vector<Voxel> voxels(cells.size());
    // A filled cell goes into exactly one of the two meshes. Cells of the other kind are left out
    // like empty ones.
    for (size_t i = 0; i < cells.size(); ++i)
        if (cells[i] != Empty && (cells[i] == Shining) == shining)
            voxels[i] = {VoxelState::Active, Voxel::UsualValue, palette[cells[i]]};
    auto mesh = std::make_shared<Mesh>();
    MeshGenerator::Generate(MeshingMode::Greedy, {{voxels.data(), size}, {}, size, voxelSize, 0, 0.25f},
                            {mesh->Positions, mesh->Colours, mesh->Uvs, mesh->Triangles});
    // Shifts the mesh so that its pivot lies at the origin, which is where the joint is. Without
    // this, parts would turn about a corner of their grid.
    for (Vector3& position : mesh->Positions)
        position -= pivot * voxelSize;
    mesh->Changed();
    return mesh;
}

// Draws a grey floor texture of 4 by 4 metal plates, each 64 pixels wide. The fixed seed gives the
// same picture on each run, provided that the order of the random draws stays the same.
std::shared_ptr<Texture> plates()
{
    constexpr int size = 256;
    Random chance(7);
    std::vector<Colour32> pixels(size * size);
    float shades[16];
    for (float& shade : shades)
        shade = chance.Float(0.86f, 1.0f);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
        {
            int px = x % 64, py = y % 64;
            // Picks the shade of the plate and adds a little grain per pixel. Pixel (130, 70) lies
            // on plate 2 + 1 * 4 = 6.
            float shade = shades[x / 64 + y / 64 * 4] + chance.Float(-0.015f, 0.015f);
            // Two dark pixels form the groove and the third a light edge. Where they cross, the
            // groove wins because it is tested first.
            if (px < 2 || py < 2)
                shade *= 0.45f;
            else if (px == 2 || py == 2)
                shade *= 1.12f;
            // Two rivets per plate, around (10, 10) and (54, 54). A squared distance below 5 gives
            // a spot of 13 pixels.
            if ((px - 10) * (px - 10) + (py - 10) * (py - 10) < 5 || (px - 54) * (px - 54) + (py - 54) * (py - 54) < 5)
                shade *= 0.6f;
            // A light edge can reach 1.015 * 1.12 * 235, about 267, which does not fit into a
            // byte, so the value is clamped before the cast.
            auto value = static_cast<uint8_t>(std::clamp(shade * 235, 0.0f, 255.0f));
            pixels[static_cast<size_t>(y * size + x)] = {value, value, value, 255};
        }
    return Texture::Make(size, size, pixels.data());
}
} // namespace

DemoArena::DemoArena(App& app, int robots) : _app(app)
{
    // Has to come first, since robot() hands out the materials made here.
    build();
    for (int i = 0; i < robots; ++i)
    {
        // The first two robots stand 1.7 from the middle on opposite sides and face each other.
        // The rest stand in rings of nine, 40 degrees apart: robots 2 to 10 at a distance of 6,
        // robots 11 to 19 at 10. These are turned 25 degrees away from the middle.
        float ring = i < 2 ? 1.7f : 6 + 4.0f * static_cast<float>((i - 2) / 9),
              angle = static_cast<float>(i) * (i < 2 ? 180.0f : 40.0f) + 90;
        Vector3 at = Quaternion::FromEuler({0, angle, 0}) * Vector3(0, 0, ring);
        _robots.push_back(robot(at, angle + 180 + (i < 2 ? 0.0f : 25.0f), i % 4));
    }
    Pose(0);
}

// Builds a fresh mesh from the part's own cells rather than changing the present one, which other
// robots of the team may share.
void DemoArena::mesh(Part& part, int team)
{
    const Model& model = models[part.Model];
    part.Metal->Mesh = meshOf(part.Cells, model.Size, model.Pivot, team, false);
}

// Creates the root and then one joint per row of the table, in order, so that the index of a part
// equals its row.
DemoArena::Robot DemoArena::robot(const Vector3& at, float yaw, int team)
{
    Robot robot;
    robot.Root = &_app.World.Create("Robot");
    robot.Root->SetPose(at, Quaternion::FromEuler({0, yaw, 0}));
    // Derived from the place, so that robots do not move in step. The first two, 1.7 to either
    // side along X, get 2.21 and -2.21.
    robot.Phase = at.X * 1.3f + at.Z;
    for (int i = 0; i < modelCount; ++i)
    {
        const Model& model = models[i];
        Object& joint = _app.World.Create(
            model.Name, model.Parent < 0 ? robot.Root : robot.Parts[static_cast<size_t>(model.Parent)].Joint);
        joint.SetLocalPosition(model.Joint);
        Part part{&joint, &joint.Add<MeshRenderer>(),
                  std::vector<uint8_t>(static_cast<size_t>(model.Size.X * model.Size.Y * model.Size.Z)), i};
        model.Paint(part.Cells, model.Size);
        // Meshes are shared by row and team. A new key starts with two null pointers, so only the
        // first robot of a team generates them. The cells are still painted for each robot,
        // because Cut changes them separately.
        auto& shapes = _models[{i, team}];
        if (!shapes.first)
            shapes = {meshOf(part.Cells, model.Size, model.Pivot, team, false),
                      meshOf(part.Cells, model.Size, model.Pivot, team, true)};
        part.Metal->Mesh = shapes.first;
        part.Metal->Material = _metal;
        // Parts without shining cells get no second object. Otherwise it is a child of the joint,
        // so the light follows the metal.
        if (!shapes.second->IsEmpty())
        {
            auto& glowing = _app.World.Create("Light", &joint).Add<MeshRenderer>();
            glowing.Mesh = shapes.second;
            glowing.Material = _glow[team];
            glowing.CastsShadows = false;
        }
        robot.Parts.push_back(std::move(part));
    }
    return robot;
}

// Makes the materials, scenery, audience, sun, surroundings and camera. The public pointers are
// null until this has run.
void DemoArena::build()
{
    _metal = std::make_shared<Material>();
    for (auto& glow : _glow)
    {
        glow = std::make_shared<Material>();
        glow->SetNumber("_GlowAmount", 2.2f);
    }
    auto scenery = [](const Colour& colour, float metallic, float smoothness, const Colour& emission = {0, 0, 0})
    {
        auto material = std::make_shared<Material>();
        material->Shader = "Scenery";
        material->SetColour("_Color", colour);
        material->SetColour("_EmissionColor", emission);
        material->SetNumber("_Metallic", metallic);
        material->SetNumber("_Glossiness", smoothness);
        return material;
    };
    // Returns the renderer so that the caller can still turn off its shadows.
    auto add = [&](const char* name, std::shared_ptr<Mesh> mesh, const std::shared_ptr<Material>& material,
                   const Vector3& at = {}, float yaw = 0) -> MeshRenderer&
    {
        Object& object = _app.World.Create(name);
        object.SetPose(at, Quaternion::FromEuler({0, yaw, 0}));
        auto& renderer = object.Add<MeshRenderer>();
        renderer.Mesh = std::move(mesh);
        renderer.Material = material;
        return renderer;
    };

    auto floor = scenery({0.42f, 0.45f, 0.52f}, 0.55f, 0.55f);
    floor->SetTexture("_MainTex", plates());
    auto wall = scenery({0.20f, 0.22f, 0.28f}, 0.4f, 0.4f);
    auto dark = scenery({0.12f, 0.13f, 0.17f}, 0.3f, 0.3f);
    auto strip = scenery({0.9f, 0.95f, 1}, 0, 0.5f, {0.7f, 1.35f, 1.7f});
    auto orange = scenery({1, 0.6f, 0.3f}, 0, 0.5f, {1.9f, 0.75f, 0.16f});

    add("Floor", Mesh::MakeCylinder(22, 0.4f, 48), wall, {0, -0.25f, 0}).CastsShadows = false;
    auto plate = Mesh::MakePlane(30, 30, 8);
    add("Plates", plate, floor, {0, 0, 0}).CastsShadows = false;
    // The sixteen sections are merged into one mesh per material, so each material needs a single
    // object.
    auto ring = std::make_shared<Mesh>(), glow = std::make_shared<Mesh>(), low = std::make_shared<Mesh>(),
         warm = std::make_shared<Mesh>();
    for (int i = 0; i < 16; ++i)
    {
        const float yaw = static_cast<float>(i) * 22.5f;
        // Places something in the section at this yaw: position and orientation turn together
        // about the middle.
        auto at = [&](const Vector3& position)
        {
            return Matrix::Of(Quaternion::FromEuler({0, yaw, 0}) * position, Quaternion::FromEuler({0, yaw, 0}),
                              Vector3::One());
        };
        // A sixteenth of a circle at distance 21.5 needs a width of 2 * 21.5 * tan(11.25°), about
        // 8.55, so boxes of 8.6 just meet. The post at x 4.25 covers the seam.
        ring->Add(*Mesh::MakeBox({8.6f, 2.4f, 0.8f}), at({0, 1.2f, 21.5f}));
        ring->Add(*Mesh::MakeBox({1, 4.2f, 1.4f}), at({4.25f, 2.1f, 21.4f}));
        // The wall's inner face is at 21.5 - 0.4 = 21.1, so the strip stands out a little towards
        // the middle. The light on the post does the same.
        glow->Add(*Mesh::MakeBox({7, 0.12f, 0.1f}), at({0, 2.15f, 21.08f}));
        warm->Add(*Mesh::MakeBox({0.14f, 2.6f, 0.1f}), at({4.25f, 2.2f, 20.68f}));
        for (int row = 0; row < 5; ++row)
        {
            // Each row lies 2.4 further out and 1.5 higher: from 24 and 2.8 up to 33.6 and 8.8.
            const float away = 24 + static_cast<float>(row) * 2.4f, height = 2.8f + static_cast<float>(row) * 1.5f;
            // The step's upper face lies exactly at height, where the seats are placed. The factor
            // 0.41 is slightly more than 2 * tan(11.25°), about 0.398, so neighbouring sections
            // overlap along their middle line.
            low->Add(*Mesh::MakeBox({away * 0.41f, 0.5f, 2.4f}), at({0, height - 0.25f, away}));
            low->Add(*Mesh::MakeBox({away * 0.41f, 1.1f, 0.2f}), at({0, height - 0.9f, away - 1.2f}));
            for (int seat = 0; seat < 7 + row; ++seat)
            {
                // Centres the row: seven seats run from x -3.75 to 3.75.
                const float x = (static_cast<float>(seat) - static_cast<float>(6 + row) / 2) * 1.25f;
                // Mixes the teams so that neighbours differ: the first four seats of the first row
                // get 0, 3, 2 and 1. The half turn makes the spectator face the middle.
                _seats[(seat * 7 + row * 3 + i) % 4].push_back(
                    at({x, height, away - 0.2f}) * Matrix::Of({}, Quaternion::FromEuler({0, 180, 0}), Vector3::One()));
            }
        }
        glow->Add(*Mesh::MakeBox({14, 0.25f, 0.3f}), at({0, 16, 37}));
    }
    add("Wall", ring, wall);
    add("Strips", glow, strip).CastsShadows = false;
    add("Posts", warm, orange).CastsShadows = false;
    add("Stands", low, dark);
    for (int team = 0; team < 4; ++team)
    {
        auto spectator = Mesh::MakeBox({0.55f, 0.7f, 0.4f}, {52, 57, 70, 255});
        // Lifts the body by half its height, so that the origin of a seat's matrix is where the
        // spectator stands.
        for (Vector3& position : spectator->Positions)
            position.Y += 0.35f;
        spectator->Add(*Mesh::MakeBox({0.36f, 0.32f, 0.34f}, teams[team].Main),
                       Matrix::Of({0, 0.9f, 0}, {}, Vector3::One()));
        _spectators[team] = spectator;
    }

    Object& sun = _app.World.Create("Sun");
    sun.SetEuler({52, 215, 0});
    Sun = &sun.Add<Light>();
    Sun->Kind = Light::Form::Sun;
    Sun->Colour = {1, 0.95f, 0.86f};
    Sun->Intensity = 1.5f;
    Sun->ShadowStrength = 0.9f;

    // The type is written with its namespace because the member of the same name hides it inside
    // the class.
    Environment = &_app.World.Create("Environment").Add<tarnwick::Environment>();
    auto sky = std::make_shared<Material>();
    sky->Shader = "SkyGradient";
    sky->SetColour("_Color1", {0.03f, 0.04f, 0.09f});
    sky->SetColour("_Color2", {0.20f, 0.26f, 0.42f});
    sky->SetColour("_Color3", {0.05f, 0.05f, 0.07f});
    sky->SetNumber("_Exponent1", 3);
    sky->SetNumber("_Exponent2", 3);
    Environment->Sky = sky;
    Environment->AmbientFromSky = false;
    Environment->AmbientColour = {0.42f, 0.48f, 0.62f};
    Environment->FogEnabled = true;
    Environment->FogColour = {0.10f, 0.13f, 0.22f};
    Environment->FogStart = 18;
    Environment->FogEnd = 110;

    Object& eye = _app.World.Create("Camera");
    eye.Tag = "MainCamera";
    eye.SetPosition({6.5f, 3.6f, -7.5f});
    eye.LookAt({0, 1.5f, 0});
    Camera = &eye.Add<tarnwick::Camera>();
    Camera->FieldOfView = 55;
    Camera->Far = 400;
    eye.Add<Glow>();
}

// Sets the angles from the time alone and adds nothing up, so the same time gives the same pose in
// whatever order it is called. The numbers passed to turn are rows of the table of models.
void DemoArena::Pose(float time)
{
    for (Robot& robot : _robots)
    {
        const float t = time * 2.4f + robot.Phase;
        auto turn = [&](int part, const Vector3& euler)
        { robot.Parts[static_cast<size_t>(part)].Joint->SetLocalEuler(euler); };
        const float swing = std::sin(t) * 35, blow = std::sin(t * 0.7f);
        turn(1, {4, blow * 22, 0});
        // Turns the head back against the torso: at the end of a blow 22 - 18 leaves only 4
        // degrees, so the robot keeps looking ahead.
        turn(2, {0, -blow * 18, 0});
        turn(4, {swing * 0.6f - 10, 0, -14});
        turn(5, {-35, 0, 0});
        // The sword arm goes from -20 to -120 degrees as blow rises from -1 to 1, and the forearm
        // adds -20 to -60.
        turn(8, {-70 - blow * 50, 0, 16});
        turn(9, {-40 - blow * 20, 0, 0});
        turn(11, {100, 0, 0});
        turn(12, {swing - 8, 0, -4});
        // A knee bends only one way, from 12 to 47 degrees. With swing at 35 the left leg has 27
        // and 12, the right one -43 and 47.
        turn(13, {std::max(0.0f, -swing) + 12, 0, 0});
        turn(15, {-swing - 8, 0, 4});
        turn(16, {std::max(0.0f, swing) + 12, 0, 0});
    }
}

void DemoArena::Cut(int robot, int part)
{
    Part& hit = _robots[static_cast<size_t>(robot)].Parts[static_cast<size_t>(part)];
    const CubelithPoint& size = models[hit.Model].Size;
    // Picks a random point on the front face, so the ball removed below reaches about three layers
    // deep.
    const Vector3 at(_app.Chance.Float(0, static_cast<float>(size.X)), _app.Chance.Float(0, static_cast<float>(size.Y)),
                     static_cast<float>(size.Z));
    for (int z = 0; z < size.Z; ++z)
        for (int y = 0; y < size.Y; ++y)
            for (int x = 0; x < size.X; ++x)
                if (Distance(at, Vector3(static_cast<float>(x), static_cast<float>(y), static_cast<float>(z))) < 3.2f)
                    hit.Cells[static_cast<size_t>(x + size.X * (y + size.Y * z))] = Empty;
    // Must give the same team as the constructor, or the part would change colour.
    mesh(hit, robot % 4);
}

// The spectators are not objects in the world; they are drawn here, one call per team with its
// whole list of seats. Without a renderer nothing happens.
void DemoArena::DrawAudience()
{
    if (Renderer* renderer = _app.Find<Renderer>())
        for (int team = 0; team < 4; ++team)
            renderer->DrawCrowd(_spectators[team], _metal, _seats[team]);
}

// Adds up the mesh renderers, three indices to a triangle. A shared mesh counts once for each
// renderer that uses it, and the audience is not included.
int DemoArena::TriangleCount() const
{
    size_t sum = 0;
    for (const MeshRenderer* renderer : _app.World.All<MeshRenderer>())
        sum += renderer->Mesh ? renderer->Mesh->Triangles.size() / 3 : 0;
    return static_cast<int>(sum);
}

} // namespace tarnwick
