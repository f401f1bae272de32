#include "tools/levels/Pictures.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "presentation/arena/LevelCameras.h"
#include "tools/levels/LevelStage.h"

namespace tarnwick
{

namespace
{
constexpr int viewWidth = 800, viewHeight = 450, viewsAcross = 2, viewsDown = 3;

struct View
{
    Vector3 Eye, Target;
    float FieldOfView = 58;
};

/// The views: as the player arrives, during a fight (or through the level's own camera), from three sides, and as a
/// plan with +z at the top.
std::vector<View> viewsOf(const Object& root, bool hasArena)
{
    Bounds box;
    for (const ObjectPlacedInLevel* placed : root.AllBelow<ObjectPlacedInLevel>())
        box.Add(placed->CalculateGlobalBounds());
    const Vector3 middle = hasArena ? Vector3() : box.Centre();
    const float reach = hasArena ? 1 : std::max({box.Size().X, box.Size().Z, 20.0f}) / 100;
    std::vector<View> views{{{2, 8, -58}, {0, 3, 0}},   {{-16, 8, -18}, {10, 3, 24}}, {{40, 30, -42}, {0, -2, 4}},
                            {{-52, 24, 22}, {0, 0, 0}}, {{14, 20, 56}, {0, 0, -6}},   {{0, 75, -0.01f}, {0, 0, 0}, 82}};
    for (View& view : views)
        view.Eye = middle + view.Eye * reach, view.Target = middle + view.Target * reach;
    if (const LevelEditorPreviewCamera* preview = root.FindBelow<LevelEditorPreviewCamera>())
        views[1] = {preview->Position(), preview->Position() + preview->Self().Forward(), 60};
    return views;
}

/// Without a level list the game plays the first difficulty. So everything that belongs to the wanted difficulty is
/// changed to belong to all of them.
void keepOnlyDifficulty(LevelEditorLevelData& level, int difficulty)
{
    for (const LevelEditorLevelObject& node : level.RootLevelObject->Children)
        for (const auto& numbers : *node.CustomInspectorStringValues)
            if (numbers->FieldName == "Difficulties" && !numbers->Value.value_or("").empty())
            {
                const std::vector<std::string> all = Split(*numbers->Value, ',');
                numbers->Value = std::ranges::count(all, std::to_string(difficulty)) > 0 ? "" : "-1";
            }
    std::erase_if(level.RootLevelObject->Children,
                  [&](LevelEditorLevelObject& node)
                  {
                      for (const auto& shared : *node.CustomInspectorBoolValues)
                          if (shared->FieldName == "SharedAcrossDifficulties" && !std::exchange(shared->Value, true))
                              for (const auto& group : *node.CustomInspectorIntValues)
                                  if (group->FieldName == "DifficultyGroupIndex")
                                      return group->Value != difficulty;
                      return false;
                  });
}
/// A window that shows a level, and a camera.
class Studio
{
public:
    Studio(int width, int height) : _app({.Window = true, .Width = width, .Height = height}) {}

    const Object& Stand(const std::shared_ptr<const LevelEditorLevelData>& level)
    {
        const Object& root = _app.Stand(level);
        if (Object* stadium = _app.World.FindNamed("Stadium"); stadium && level->ArenaIsHidden)
            stadium->SetActive(false);
        frames(45);
        _camera = _app.World.Instantiate(*_app.Resources.Template("robots/GameCamera")).Find<Camera>();
        _app.Get<Renderer>().SetQuality(2);
        return root;
    }

    std::shared_ptr<Texture> TakePicture(const Vector3& eye, const Quaternion& rotation, float fieldOfView)
    {
        _camera->Self().SetPose(eye, rotation);
        _camera->FieldOfView = fieldOfView;
        frames(3);
        return _app.Get<Renderer>().ReadPixels();
    }

    /// Prints what the game has logged. Returns false if there was anything.
    bool Close()
    {
        for (const std::string& error : _app.Errors)
            std::fprintf(stderr, "error: %s\n", error.c_str());
        return std::exchange(_app.Errors, {}).empty();
    }

private:
    void frames(int count)
    {
        for (int frame = 0; frame < count; ++frame)
        {
            for (Camera* other : _app.World.All<Camera>())
                other->SetEnabled(other == _camera);
            for (Canvas* canvas : _app.World.All<Canvas>())
                canvas->SetEnabled(false);
            _app.Frames();
        }
    }

    LevelStage _app;
    Ref<Camera> _camera;
};
} // namespace

bool LeavePictureOfLevel(const std::string& name, int difficulty, const std::string& file)
{
    Studio studio(viewWidth, viewHeight);
    const std::shared_ptr<LevelEditorLevelData> level = LevelEditorLevelData::LoadBuiltIn(name);
    if (!level)
        throw std::runtime_error("there is no level '" + name + "'");
    keepOnlyDifficulty(*level, difficulty);

    std::vector<Colour32> sheet(viewWidth * viewsAcross * viewHeight * viewsDown);
    int place = 0;
    for (const View& view : viewsOf(studio.Stand(level), !level->ArenaIsHidden))
    {
        const std::shared_ptr<Texture> picture =
            studio.TakePicture(view.Eye, Quaternion::Look(view.Target - view.Eye), view.FieldOfView);
        const int left = place % viewsAcross * viewWidth, top = place / viewsAcross * viewHeight;
        for (int y = 0; y < viewHeight; ++y)
            for (int x = 0; x < viewWidth; ++x)
                sheet[static_cast<size_t>((top + y) * viewWidth * viewsAcross + left + x)] = picture->Pixel(x, y);
        ++place;
    }
    Texture::Make(viewWidth * viewsAcross, viewHeight * viewsDown, sheet.data())->WritePng(file);
    return studio.Close();
}

bool LeavePictureOfScene(const std::string& document, const std::string& file)
{
    Studio studio(1152, 768);
    const std::shared_ptr<LevelEditorLevelData> level = LevelEditorLevelData::FromJson(document, file);
    keepOnlyDifficulty(*level, 0);
    const LevelEditorPreviewCamera* eye = studio.Stand(level).FindBelow<LevelEditorPreviewCamera>(Look::Everywhere);
    if (!eye)
        throw std::runtime_error("it has no LevelPreviewCamera");
    studio.TakePicture(eye->Position(), eye->Rotation(), 45)->WritePng(file);
    return studio.Close();
}

} // namespace tarnwick
