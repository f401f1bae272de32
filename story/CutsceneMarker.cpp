/*
 * Offers animations two methods by name, which are exact opposites: one turns the cutscene on and
 * the player's HUD off, the other reverses both. Both singletons must exist when a clip calls.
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
    CutSceneManager::Instance()->SetIsInCutscene(true);
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
}

void CutsceneMarker::ExitCutscene()
{
    CutSceneManager::Instance()->SetIsInCutscene(false);
    GameUIRoot::Instance()->SetPlayerHUDVisible(true);
}

} // namespace tarnwick
