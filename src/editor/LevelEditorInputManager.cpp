#include "editor/LevelEditorInputManager.h"
#include "core/foundation/TimeManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/files/LevelEditorLevelFilesUI.h"
#include "engine/input/Input.h"
#include "flow/GameModeManager.h"
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

bool LevelEditorInputManager::AreKeysFree()
{
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    return !TimeManager::Instance()->IsGamePaused() && !(screen && screen->IsAnyDialogueOpen()) &&
           InputManager::Instance()->HotKeysEnabled();
}

bool LevelEditorInputManager::IsViewFree() { return AreKeysFree() && !InputManager::IsControlOrAppleDown(); }

void LevelEditorInputManager::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    if (!GameModeManager::IsInLevelEditor() ||
        std::ranges::none_of(std::array{Key::D, Key::C, Key::V, Key::Delete, Key::Backspace},
                             [&](Key key) { return input.WentDown(key); }))
        return;
    const LevelEditorUI* screen = LevelEditorUI::Instance();
    const bool isForFiles = screen && screen->FilesUI->HasKeys() && !input.WentDown(Key::C) && !input.WentDown(Key::V);
    if (!AreKeysFree() || isForFiles)
        return;

    LevelEditorAnimationManager& frames = *LevelEditorAnimationManager::Instance();
    LevelEditorObjectPlacementManager& objects = *LevelEditorObjectPlacementManager::Instance();
    const bool control = InputManager::IsControlOrAppleDown(), hasKeyframes = frames.HasSelectedKeyframes();
    const bool areObjectsReady = !objects.IsDraggingObjectsFreely() && objects.HasObjectsSelected();
    if (control && input.WentDown(Key::D))
    {
        if (hasKeyframes)
            frames.DuplicateSelectedFrames();
        else if (areObjectsReady)
            objects.DuplicateCurrentSelection();
    }
    else if (control && input.WentDown(Key::C))
    {
        if (hasKeyframes)
            frames.CopySelectedKeyframes();
        else if (areObjectsReady)
            objects.CopyCurrentSelection();
    }
    else if (control && input.WentDown(Key::V))
    {
        if (frames.HasSelectedAnimation() && frames.HasCopiedKeyframes())
            frames.PasteKeyframes();
        else
            objects.PasteCurrentSelection();
    }
    else if (input.WentDown(Key::Delete) || input.WentDown(Key::Backspace))
    {
        if (hasKeyframes)
            frames.DeleteSelectedKeyFrames();
        else if (frames.HasSelectedPropertyTracks())
            frames.TryDeleteCurrentlySelectedPropertyTracks();
        else if (areObjectsReady)
            objects.DeleteCurrentSelection();
    }
}

} // namespace tarnwick
