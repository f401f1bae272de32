#include "editor/screen/LevelEditorPerformanceStatsPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/NumberUtils.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Label.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

namespace
{
Colour colourFor(int count, const LevelEditorPerformanceStatsPanel::Limits& limits)
{
    for (const LevelEditorPerformanceStatsLimit& limit : limits)
        if (limit.MaxCount > count)
            return limit.LimitColor;
    return limits.empty() ? Colour(0, 0, 0) : limits.back().LimitColor;
}

void show(Label& label, int count, const Colour& colour)
{
    label.Text = NumberUtils::GetRoundedToNearestThousandString(count);
    label.Tint = colour;
}
} // namespace

void LevelEditorPerformanceStatsLimit::Describe(TypeOf<LevelEditorPerformanceStatsLimit>& type)
{
    type.Field("MaxCount", &LevelEditorPerformanceStatsLimit::MaxCount);
    type.Field("LimitColor", &LevelEditorPerformanceStatsLimit::LimitColor);
}

void LevelEditorPerformanceStatsPanel::Describe(TypeOf<LevelEditorPerformanceStatsPanel>& type)
{
    using T = LevelEditorPerformanceStatsPanel;
    type.Field("ObjectCountLabel", &T::ObjectCountLabel);
    type.Field("TrisCountLabel", &T::TrisCountLabel);
    type.Field("VertsCountLabel", &T::VertsCountLabel);
    type.Field("ObjectCountLimits", &T::ObjectCountLimits);
    type.Field("TrisLimits", &T::TrisLimits);
}

void LevelEditorPerformanceStatsPanel::Initialize()
{
    for (Event<> name :
         {GlobalEvents::LevelEditorObjectCountChanged, GlobalEvents::LevelEditorLevelOpened,
          GlobalEvents::LevelEditorCurrentDifficultyIndexChanged, GlobalEvents::SectionVisibilityChanged})
        GlobalEventManager::Instance()->AddEventListener(name, this, &LevelEditorPerformanceStatsPanel::onChanged);
    _needsRefresh = true;
}

void LevelEditorPerformanceStatsPanel::onChanged()
{
    constexpr double timeForNewBodies = 0.6;
    _needsRefresh = true;
    _countsAgainAt = Time().Now + timeForNewBodies;
}

const LevelEditorPerformanceStatsPanel::Meshes& LevelEditorPerformanceStatsPanel::meshesOf(const Object& placed,
                                                                                           const std::string& path)
{
    const auto [known, isNew] = _meshesByPath.try_emplace(path);
    if (isNew)
        for (const MeshRenderer* renderer : placed.AllBelow<MeshRenderer>())
            if (renderer->Mesh)
            {
                known->second.Triangles += static_cast<int>(renderer->Mesh->Triangles.size());
                known->second.Vertices += static_cast<int>(renderer->Mesh->Positions.size());
            }
    return known->second;
}

void LevelEditorPerformanceStatsPanel::OnFrame()
{
    if (_countsAgainAt && Time().Now >= *_countsAgainAt)
    {
        _countsAgainAt.reset();
        _meshesByPath.clear();
        _needsRefresh = true;
    }
    if (!std::exchange(_needsRefresh, false))
        return;
    int objects = 0, triangles = 0, vertices = 0;
    for (const ObjectPlacedInLevel* placed :
         LevelEditorObjectPlacementManager::Instance()->GetAllObjectsInLevelSameDifficultyGroup())
        if (placed && placed->Self().IsActive())
        {
            if (!placed->HasStarted()) // blocks have no mesh before that
            {
                _needsRefresh = true;
                return;
            }
            const Meshes& meshes = meshesOf(placed->Self(), placed->LevelObjectEntry->PathUnderResources);
            ++objects;
            triangles += meshes.Triangles;
            vertices += meshes.Vertices;
        }
    show(*ObjectCountLabel, objects, colourFor(objects, ObjectCountLimits));
    const Colour colour = colourFor(triangles, TrisLimits);
    show(*TrisCountLabel, triangles, colour);
    show(*VertsCountLabel, vertices, colour);
}

} // namespace tarnwick
