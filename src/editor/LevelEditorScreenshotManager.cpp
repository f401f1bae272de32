/*
 * Photographs placeable objects one after another and writes each as a PNG with a transparent
 * background. StartScreenshotting sets up two cameras that differ in background colour, then
 * starts shootAll, which awaits one shoot per entry because they share the container and the
 * cameras. Within shoot, aim places the cameras, draw renders them, and picture combines both
 * targets once the frame has ended. The first pass only measures which pixels are visible, and the
 * second is framed on them, scaled down and saved.
 */
#include "editor/LevelEditorScreenshotManager.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "level/objects/ICharacterReference.h"
#include "level/objects/LevelObjectEntry.h"
#include "presentation/photo/TransparentPicture.h"

namespace tarnwick
{

namespace
{
/// The picture is rendered at this multiple of its width and height, and then scaled down.
constexpr int finer = 3;
/// The fraction of the picture that stays empty at each edge.
constexpr float margin = 0.03f;

// Counts active mesh renderers only, so an object made of particles alone gives an empty box,
// which shoot treats as air.
Bounds boxOf(const Object& thing)
{
    Bounds box;
    for (const MeshRenderer* renderer : thing.AllBelow<MeshRenderer>())
        if (renderer->IsActiveAndEnabled())
            box.Add(renderer->Box());
    return box;
}

/// Gathers particles that fill the air of a whole arena into a small space.
void gatherParticles(const Object& thing, float within)
{
    // Starting at 1 rules out a division by zero. The maximum is taken over all systems before
    // anything moves, so that one factor keeps their arrangement: with a farthest particle at 13
    // and `within` 2.6, every position is multiplied by 0.2.
    float farthest = 1;
    const std::vector<ParticleSystem*> systems = thing.AllBelow<ParticleSystem>();
    for (const ParticleSystem* system : systems)
        for (const Particle& particle : system->Particles())
            farthest = std::max(farthest, particle.Position.Length());
    for (ParticleSystem* system : systems)
        for (Particle& particle : system->Particles())
            particle.Position = particle.Position * (within / farthest);
}

/// Limits something tall and thin to the part where most of it is visible.
Rect withoutLength(Rect part, const std::vector<Colour32>& pixels, int width)
{
    // Height may be at most three times the width, so a part 100 wide and 600 high is cut to 300.
    constexpr float tallest = 3;
    // An empty part also returns here, which keeps the division by `weight` below from dividing by
    // zero.
    if (part.Height <= part.Width * tallest)
        return part;
    // The average row, weighted by alpha, tells where most of the object is.
    double sum = 0, weight = 0;
    for (size_t i = 0; i < pixels.size(); ++i)
        sum += static_cast<double>(i / static_cast<size_t>(width)) * pixels[i].A, weight += pixels[i].A;
    const float height = part.Width * tallest, bottom = part.Y + part.Height;
    // The cut stays inside the original part. With Y 10, height 600, width 100 and an average row
    // of 500, the wanted top is 350, but the clamp gives 310 so that the lower edge stays at 610.
    part.Y = std::clamp(static_cast<float>(sum / weight) - height / 2, part.Y, bottom - height);
    part.Height = height;
    return part;
}

/// The bounds of all visible pixels, from the upper left corner. Empty if there are none.
Rect shownPart(const std::vector<Colour32>& pixels, int width)
{
    // The limits start inverted, so that `right < left` still holds afterwards if no pixel was
    // visible.
    int left = width, right = -1, top = width, bottom = -1;
    for (int i = 0; i < static_cast<int>(pixels.size()); ++i)
        if (pixels[static_cast<size_t>(i)].A > 12)
        {
            left = std::min(left, i % width), right = std::max(right, i % width);
            top = std::min(top, i / width), bottom = std::max(bottom, i / width);
        }
    if (right < left)
        return {};
    // Both edges are inclusive, hence the + 1: columns 5 to 5 are one pixel wide.
    return {static_cast<float>(left), static_cast<float>(top), static_cast<float>(right - left + 1),
            static_cast<float>(bottom - top + 1)};
}

// Averages each block of `finer` by `finer` pixels; `width` and `height` are those of the small
// picture. Colours are weighted by alpha, so that transparent pixels don't tint the edges: one
// opaque red pixel among eight clear ones gives full red with alpha 255 / 9 = 28.
std::vector<Colour32> smaller(const std::vector<Colour32>& pixels, int width, int height)
{
    std::vector<Colour32> small(static_cast<size_t>(width * height));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
        {
            int red = 0, green = 0, blue = 0, alpha = 0;
            for (int i = 0; i < finer * finer; ++i)
            {
                // `i` walks through the block row by row. For x 2, y 1, i 5 and width 128, this is
                // row 4 and column 8 of a picture 384 wide, index 1544.
                const Colour32& point =
                    pixels[static_cast<size_t>((y * finer + i / finer) * width * finer + x * finer + i % finer)];
                red += point.R * point.A, green += point.G * point.A, blue += point.B * point.A, alpha += point.A;
            }
            if (alpha > 0)
                small[static_cast<size_t>(y * width + x)] = {
                    static_cast<uint8_t>(red / alpha), static_cast<uint8_t>(green / alpha),
                    static_cast<uint8_t>(blue / alpha), static_cast<uint8_t>(alpha / (finer * finer))};
        }
    return small;
}
} // namespace

void LevelEditorScreenshotManager::Describe(TypeOf<LevelEditorScreenshotManager>& type)
{
    using T = LevelEditorScreenshotManager;
    type.Field("ObjectToShootContainer", &T::ObjectToShootContainer);
    type.Field("WhiteCamera", &T::WhiteCamera);
    type.Field("BlackCamera", &T::BlackCamera);
    type.Field("CameraSourceAngle", &T::CameraSourceAngle);
    type.Field("OutputWidth", &T::OutputWidth).AtLeast(1);
    type.Field("OutputHeight", &T::OutputHeight).AtLeast(1);
    type.Field("LookingAlongZ", &T::LookingAlongZ);
    type.Field("StandIns", &T::StandIns);
    type.Field("TransparentScreenshotLayer", &T::TransparentScreenshotLayer);
}

void LevelEditorScreenshotManager::StartScreenshotting(std::vector<std::shared_ptr<LevelObjectEntry>> entries,
                                                       std::filesystem::path folder)
{
    // Set before the routine starts, and cleared after the last entry or when the manager is
    // destroyed.
    _isScreenshotting = true;
    for (const Ref<Camera>& camera : {WhiteCamera, BlackCamera})
    {
        camera->Target = Texture::MakeTarget(OutputWidth * finer, OutputHeight * finer);
        // The cameras render only when draw() asks them to.
        camera->DrawsEachFrame = false;
        camera->Orthographic = true;
        camera->Behind = Camera::Backdrop::Colour;
        camera->Layers = 1u << TransparentScreenshotLayer;
    }
    WhiteCamera->Background = Colour::White();
    BlackCamera->Background = {0, 0, 0, 1};
    Start(shootAll(std::move(entries), std::move(folder)));
}

// The parameters are taken by value, because the routine outlives the call that starts it.
Routine LevelEditorScreenshotManager::shootAll(std::vector<std::shared_ptr<LevelObjectEntry>> entries,
                                               std::filesystem::path folder)
{
    for (const auto& entry : entries)
        co_await shoot(*entry, folder / entry->PreviewPathUnderResources);
    _isScreenshotting = false;
}

Routine LevelEditorScreenshotManager::shoot(LevelObjectEntry entry, std::filesystem::path file)
{
    App& app = App::Current();
    Object* source = app.Resources.Template(entry.PathUnderResources);
    // An entry without a template gets no picture, and the next one follows.
    if (!source)
        co_return;
    ObjectToShootContainer->DestroyChildren();
    const Ref<Object> thing = app.World.Instantiate(*source, *ObjectToShootContainer);
    // The cameras look at the origin if the object turns out to have no box.
    thing->SetPosition({});
    if (const auto stand = std::ranges::find(StandIns, source->Name, &RenamePair::From); stand != StandIns.end())
    {
        MeshRenderer& look = thing->Add<MeshRenderer>();
        look.Mesh = app.Resources.Load<Mesh>(stand->To);
        look.Material = app.Resources.Load<Material>("materials/Voxels");
    }
    const bool isRobot = thing->Find<ICharacterReference>();
    if (isRobot || std::ranges::count(LookingAlongZ, source->Name) > 0)
        thing->Turn(180, Vector3::Up());
    // Wait until robots stand still and particle systems have emitted particles.
    co_await NextFrame();
    co_await NextFrame();
    Bounds box = boxOf(*thing);
    // Robots get half a second to settle, other objects without a visible mesh two seconds. The
    // box is then measured again, because it may have changed.
    if (isRobot || box.IsEmpty())
        co_await Seconds(isRobot ? 0.5 : 2);
    box = boxOf(*thing);
    const bool isAir = box.IsEmpty();

    // The first pass shows the whole object, to find its visible part. The second pass makes that part as large as
    // possible.
    Vector3 middle = isAir ? Vector3() : box.Centre();
    // Half the diagonal of the box covers it from any angle in a square picture: a box of 2 by 3
    // by 6 has a diagonal of 7 and gives 3.5.
    float halfHeight = isAir ? 2.6f : std::max(0.1f, box.Size().Length() / 2);
    if (isAir)
        gatherParticles(*thing, halfHeight);
    // Air skips the measuring pass and keeps its fixed frame.
    for (int pass = isAir ? 1 : 0; pass < 2; ++pass)
    {
        aim(middle, halfHeight);
        draw();
        co_await EndOfFrame();
        const Pixels pixels = picture();
        if (pass == 1)
        {
            std::filesystem::create_directories(file.parent_path());
            Texture::Make(OutputWidth, OutputHeight, smaller(pixels, OutputWidth, OutputHeight).data())->WritePng(file);
            break;
        }
        const float width = static_cast<float>(OutputWidth * finer), height = static_cast<float>(OutputHeight * finer);
        const Rect part = withoutLength(shownPart(pixels, OutputWidth * finer), pixels, OutputWidth * finer);
        // If nothing was visible, the second pass repeats the same view.
        if (part.Width > 0)
        {
            const float unit = 2 * halfHeight / height; // size of a pixel
            const Camera& eye = *BlackCamera;
            // Moves the centre by the part's offset from the middle of the picture. The vertical
            // offset is subtracted because rows count downwards, while the camera's Up points
            // upwards.
            middle += eye.Right() * ((part.X + part.Width / 2 - width / 2) * unit) -
                      eye.Self().Up() * ((part.Y + part.Height / 2 - height / 2) * unit);
            // The side that fills more of the picture decides. In a picture 384 square, a part 94
            // wide and 188 high gives 94 / 0.94 = 100 pixels, so the new view spans 200 old pixels
            // and leaves 3% free at each end.
            halfHeight = std::max(part.Height, part.Width * height / width) / 2 * unit / (1 - 2 * margin);
        }
        co_await NextFrame();
    }
}

void LevelEditorScreenshotManager::aim(const Vector3& middle, float halfHeight)
{
    const Vector3 way = CameraSourceAngle.Unit();
    for (const Ref<Camera>& camera : {WhiteCamera, BlackCamera})
    {
        camera->HalfHeight = halfHeight;
        camera->Near = 0.1f;
        // The cameras stand at half this distance, which puts the object midway through the depth
        // range. Because they are orthographic, the distance doesn't affect its size.
        camera->Far = halfHeight * 20 + 100;
        camera->Self().SetPose(middle + way * (camera->Far / 2), Quaternion::Look(way * -1));
    }
}

void LevelEditorScreenshotManager::draw()
{
    // Repeated for each draw, so that children added since the last one are visible to the cameras
    // too.
    ObjectToShootContainer->SetLayerBelow(TransparentScreenshotLayer);
    WhiteCamera->Draw();
    BlackCamera->Draw();
}

LevelEditorScreenshotManager::Pixels LevelEditorScreenshotManager::picture() const
{
    Renderer& renderer = App::Current().Get<Renderer>();
    return WithoutBackground(renderer.ReadPixels(*WhiteCamera->Target)->Pixels(),
                             renderer.ReadPixels(*BlackCamera->Target)->Pixels());
}

} // namespace tarnwick
