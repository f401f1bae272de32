/*
 * Registers the manager's one described field, the hand flame, under its text name, so that name
 * and member have to be kept in step. The other functions call NotYet and use none of their
 * arguments, so no state passes between them.
 */
#include "story/CutSceneManager.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

void CutSceneManager::Describe(TypeOf<CutSceneManager>& type)
{
    type.Field("HandJetTemplate", &CutSceneManager::HandJetTemplate);
}
void CutSceneManager::SetIsInCutscene(bool) { NotYet(); }
void CutSceneManager::StartConstructionSequence(FirstPersonMover&, bool) { NotYet(); }
void CutSceneManager::StartFatalBusinessConstructionSequence(FirstPersonMover&) { NotYet(); }
void CutSceneManager::StartChapter2EscapeSequence() { NotYet(); }
void CutSceneManager::ShowGhostLowerForcefield() { NotYet(); }
void CutSceneManager::ShowCityEscapeArea() { NotYet(); }
void CutSceneManager::HideCutsceneObjects() { NotYet(); }
FirstPersonMover* CutSceneManager::SpawnPreviousHumanForCutscene(Object&, const EscapedHumanData&)
{
    NotYet();
    // Empty braces give a null pointer here, so a caller has to test the result before using it.
    return {};
}
void CutSceneManager::SetLastObjectOpenedFromTrigger(Object&) { NotYet(); }
void CutSceneManager::PanToAnyDoorJustOpened() { NotYet(); }
void CutSceneManager::PanToObjectAndBack(Object&, float, bool) { NotYet(); }
void CutSceneManager::InstantlySnapPlayerOrientationTo(const Object&) { NotYet(); }
void CutSceneManager::OnStarted() { NotYet(); }

} // namespace tarnwick
