/*
 * Contains two independent components for props. The first copies its angle to the arm at the
 * start, when enabled, and after edits or animation. The second tries in each frame to find the
 * spawned robot and its model, colours it once and then removes itself.
 */
#include "level/props/DecorativeProps.h"
#include "ai/HumanFactsManager.h"
#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorScreenshotManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

// --- The welding arm ---

void LevelEditorWeldingArmRotator::Describe(TypeOf<LevelEditorWeldingArmRotator>& type)
{
    type.Field("ArmRotation", &LevelEditorWeldingArmRotator::ArmRotation).IncludeInLevelEditor({.CanBeAnimated = true});
    type.Field("ArmTransform", &LevelEditorWeldingArmRotator::ArmTransform);
}

void LevelEditorWeldingArmRotator::OnStarted()
{
    // The listeners below report only later changes, so the stored angle has to be applied here.
    turnArm();
    if (GameModeManager::IsInLevelEditor())
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorLevelChanged, this,
                                                         &LevelEditorWeldingArmRotator::turnArm);
    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
        placed && !LevelEditorScreenshotManager::IsTakingScreenshots())
        placed->AddFloatValueAnimationChangedListener({this, &LevelEditorWeldingArmRotator::onValueAnimated});
}

void LevelEditorWeldingArmRotator::turnArm()
{
    // Replaces the whole local rotation: the arm turns about Z alone, and any tilt about X or Y is
    // lost.
    if (ArmTransform)
        ArmTransform->SetLocalEuler({0, 0, ArmRotation});
}

// --- Colours ---

void LevelEditorRandomizeCharacterColor::Describe(TypeOf<LevelEditorRandomizeCharacterColor>& type)
{
    type.Field("RandomizeColor", &LevelEditorRandomizeCharacterColor::RandomizeColor).IncludeInLevelEditor();
}

void LevelEditorRandomizeCharacterColor::OnStarted()
{
    // Without frame steps the robot is never coloured, but the component keeps its setting.
    if (!RandomizeColor || GameModeManager::IsInLevelEditorOrTakingScreenshots())
        EndFrameSteps();
}

void LevelEditorRandomizeCharacterColor::OnFrame()
{
    LevelEnemySpawner* spawner = Find<LevelEnemySpawner>();
    const FirstPersonMover* robot = spawner ? spawner->GetFirstPersonMover() : nullptr;
    // The robot or its model may not exist yet when this starts, so the next frame tries again.
    if (!robot || !robot->HasCharacterModel())
        return;
    robot->GetCharacterModel()->OverridePatternColor(HumanFactsManager::Instance()->GetRandomColorValue(), false);
    Destroy();
}

} // namespace tarnwick
