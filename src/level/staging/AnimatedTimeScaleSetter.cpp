/*
 * Passes the values of an animated field on to the base time scale of the game. It listens to its
 * placed object outside the editor and remembers whether it has changed the speed, so that
 * OnDestroyed can undo it.
 */
#include "level/staging/AnimatedTimeScaleSetter.h"
#include "core/foundation/TimeManager.h"
#include "flow/GameModeManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "story/CutSceneManager.h"

namespace tarnwick
{

void AnimatedTimeScaleSetter::Describe(TypeOf<AnimatedTimeScaleSetter>& type)
{
    type.Field("OverrideTimeScale", &AnimatedTimeScaleSetter::OverrideTimeScale)
        .IncludeInLevelEditor({.DisableValidation = true, .CanBeAnimated = true});
}

void AnimatedTimeScaleSetter::OnStarted()
{
    ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>();
    if (placed && !GameModeManager::IsInLevelEditorOrTakingScreenshots())
        placed->AddFloatValueAnimationChangedListener({this, &AnimatedTimeScaleSetter::onValueAnimated});
}

void AnimatedTimeScaleSetter::onValueAnimated(const std::string&)
{
    // Either condition is enough: while footage is captured, the speed changes even if levels may
    // not modify it.
    if (!CutSceneManager::Instance()->IsCapturingGameFootage && !GameModeManager::CanLevelsModifyTimeScale())
        return;
    TimeManager::Instance()->SetBaseTimeScale(std::max(0.0f, OverrideTimeScale));
    _hasChangedTimeScale = true;
}

/// Ends the slow motion if the level ends in the middle of a cutscene.
void AnimatedTimeScaleSetter::OnDestroyed()
{
    TimeManager* time = TimeManager::Instance();
    // A different scale means that something else has set it since, and that one is left alone.
    if (time && _hasChangedTimeScale && time->GetBaseTimeScale() == OverrideTimeScale)
        time->SetBaseTimeScale(1);
}

} // namespace tarnwick
