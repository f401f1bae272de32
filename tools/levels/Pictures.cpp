#include "tools/levels/Pictures.h"
#include "engine/base/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "level/objects/ObjectPlacedInLevel.h"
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

/// As the player arrives, as he fights, from three sides, and as a plan with +z at the top.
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
    return views;
}

/// Without a level list the first difficulty is played, so what belongs to this one is made that of all.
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
} // namespace

bool LeavePictureOfLevel(const std::string& name, int difficulty, const std::string& file)
{
    LevelStage app({.Window = true, .Width = viewWidth, .Height = viewHeight});
    const std::shared_ptr<LevelEditorLevelData> level = LevelEditorLevelData::LoadBuiltIn(name);
    if (!level)
        throw std::runtime_error("there is no level '" + name + "'");
    keepOnlyDifficulty(*level, difficulty);

    Ref<Camera> camera;
    const auto frames = [&](int count)
    {
        for (int frame = 0; frame < count; ++frame)
        {
            for (Camera* other : app.World.All<Camera>())
                other->SetEnabled(other == camera);
            for (Canvas* canvas : app.World.All<Canvas>())
                canvas->SetEnabled(false);
            app.Frames();
        }
    };
    const Object& root = app.Stand(level);
    if (Object* stadium = app.World.FindNamed("Stadium"); stadium && level->ArenaIsHidden)
        stadium->SetActive(false);
    frames(45);

    camera = app.World.Instantiate(*app.Resources.Template("robots/GameCamera")).Find<Camera>();
    app.Get<Renderer>().SetQuality(2);
    std::vector<Colour32> sheet(viewWidth * viewsAcross * viewHeight * viewsDown);
    int place = 0;
    for (const View& view : viewsOf(root, !level->ArenaIsHidden))
    {
        camera->Self().SetPose(view.Eye, Quaternion::Look(view.Target - view.Eye));
        camera->FieldOfView = view.FieldOfView;
        frames(3);
        const std::shared_ptr<Texture> picture = app.Get<Renderer>().ReadPixels();
        const int left = place % viewsAcross * viewWidth, top = place / viewsAcross * viewHeight;
        for (int y = 0; y < viewHeight; ++y)
            for (int x = 0; x < viewWidth; ++x)
                sheet[static_cast<size_t>((top + y) * viewWidth * viewsAcross + left + x)] = picture->Pixel(x, y);
        ++place;
    }
    Texture::Make(viewWidth * viewsAcross, viewHeight * viewsDown, sheet.data())->WritePng(file);
    for (const std::string& error : app.Errors)
        std::fprintf(stderr, "error: %s\n", error.c_str());
    return std::exchange(app.Errors, {}).empty();
}

} // namespace tarnwick
