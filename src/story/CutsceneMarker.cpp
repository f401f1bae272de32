/*
 * Switches the cutscene state and the HUD together when an animation calls in. _hasEntered
 * remembers that this marker began a cutscene, so that its destruction does not end one begun
 * elsewhere.
 */
#include "story/CutsceneMarker.h"
#include "story/CutSceneManager.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void CutsceneMarker::Describe(TypeOf<CutsceneMarker>& type)
{
    type.Method("EnterCutscene", &CutsceneMarker::EnterCutscene).CallFromAnimation();
    type.Method("ExitCutscene", &CutsceneMarker::ExitCutscene).CallFromAnimation();
}

void CutsceneMarker::EnterCutscene()
{
    _hasEntered = true;
    CutSceneManager::Instance()->SetIsInCutscene(true);
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
}

void CutsceneMarker::ExitCutscene()
{
    _hasEntered = false;
    CutSceneManager::Instance()->SetIsInCutscene(false);
    GameUIRoot::Instance()->SetPlayerHUDVisible(true);
}

void CutsceneMarker::OnDestroyed()
{
    // The manager and the UI are tested because either may already be gone when the marker is
    // destroyed.
    if (const CutSceneManager* scenes = CutSceneManager::Instance();
        _hasEntered && scenes && scenes->IsInCutscene() && GameUIRoot::Instance())
        ExitCutscene();
}

} // namespace tarnwick
