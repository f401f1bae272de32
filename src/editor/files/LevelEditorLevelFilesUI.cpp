#include "editor/files/LevelEditorLevelFilesUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorInputManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/files/LevelFileRows.h"
#include "editor/screen/DeleteConfirmationDialog.h"
#include "engine/input/Input.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "level/document/LevelEditorDataManager.h"
#include <set>

namespace tarnwick
{

void LevelEditorLevelFilesUI::Describe(TypeOf<LevelEditorLevelFilesUI>& type)
{
    using T = LevelEditorLevelFilesUI;
    type.Base<LevelFileTree>();
    type.Field("BrowsingResourcesToggle", &T::BrowsingResourcesToggle);
    type.Method("OnBrowsingResourcesToggleChanged", &T::OnBrowsingResourcesToggleChanged);
}

void LevelEditorLevelFilesUI::OnStarted()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelEditorFileTreeChanged, this, &LevelEditorLevelFilesUI::Populate);
    events.AddEventListener(GlobalEvents::LevelEditorSelectionChanged, this,
                            &LevelEditorLevelFilesUI::refreshSelection);
    events.AddEventListener(GlobalEvents::LevelEditorLevelOpened, this, &LevelEditorLevelFilesUI::refreshOpenMarks);
    BrowsingResourcesToggle->Self().SetActive(false);
}

void LevelEditorLevelFilesUI::refreshSelection()
{
    const LevelEditorSelectionManager& selection = *LevelEditorSelectionManager::Instance();
    for (LevelFileRow* row : _rows)
        row->SetSelected(selection.IsFileItemSelected(row->Item()));
}

void LevelEditorLevelFilesUI::refreshOpenMarks()
{
    for (LevelFileRow* row : _rows)
        if (auto* level = row->As<LevelFilesLevelDisplay>())
            level->RefreshOpenMark();
}

void LevelEditorLevelFilesUI::Populate()
{
    BrowsingResourcesToggle->SetOn(LevelEditorDataManager::Instance()->IsUsingResourcesFolder());
    auto name = [](const LevelFileEntry& item) { return item.PathUnderLevelsFolder + (item.IsFolder ? "/" : ""); };
    std::set<std::string> known;
    for (const LevelFileRow* row : _rows)
        known.insert(name(row->Item()));
    build({});
    // Scroll to new entries or, the first time, to the level that is open.
    const std::string open = LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath();
    for (const LevelFileRow* row : _rows)
        if (row->Self().IsActive() && (known.empty() ? name(row->Item()) == open : !known.contains(name(row->Item()))))
            return FindBelow<ScrollView>()->Show(*row->Find<Rectangle>());
}

void LevelEditorLevelFilesUI::OnBrowsingResourcesToggleChanged()
{
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    if (BrowsingResourcesToggle->IsOn() == levels.IsUsingResourcesFolder())
        return;
    levels.SaveLevel(); // the other folder does not contain it
    levels.SetIsUsingResourcesFolder(BrowsingResourcesToggle->IsOn());
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
}

void LevelEditorLevelFilesUI::Rename(std::shared_ptr<LevelFileEntry> item, const std::string& name)
{
    const LevelFileEntry before = *item;
    const std::string trimmed = name.substr(0, name.find_last_not_of(' ') + 1);
    LevelEditorFilesManager& files = *LevelEditorFilesManager::Instance();
    LevelEditorFilesManager::Attempt(
        [&] { before.IsFolder ? files.RenameFolder(*item, trimmed) : files.RenameFile(*item, trimmed); });
    const std::string& after = item->PathUnderLevelsFolder;
    if (after == before.PathUnderLevelsFolder)
        return;
    LevelEditorSelectionManager::Instance()->OnFileItemRenamed(before, after);
    for (LevelFileRow* row : _rows)
        row->OnFileItemRenamed(before, after);
    refreshOpenMarks();
}

bool LevelEditorLevelFilesUI::HasKeys() const
{
    return _wasPressedLast && !LevelEditorSelectionManager::Instance()->GetSelectedFileItems().empty();
}

void LevelEditorLevelFilesUI::OnFrame()
{
    const Input& input = App::Current().Get<Input>();
    const LevelEditorUI& screen = *LevelEditorUI::Instance();
    if (input.MouseWentDown(0) && !screen.IsAnyDialogueOpen())
    {
        const Object* pressed = App::Current().Get<Interface>().PressedBy(-1);
        _wasPressedLast = pressed && pressed->IsBelow(Self());
    }
    const bool deletes = input.WentDown(Key::Delete) || input.WentDown(Key::Backspace),
               duplicates = input.WentDown(Key::D) && InputManager::IsControlOrAppleDown();
    if ((!deletes && !duplicates) || !HasKeys() || !LevelEditorInputManager::AreKeysFree())
        return;
    const std::vector<LevelFileEntry> selected = LevelEditorSelectionManager::Instance()->GetSelectedFileItems();
    if (deletes)
        return screen.DeleteConfirmationDialog->Show(
            selected, [selected]
            { LevelEditorFilesManager::Attempt([&] { LevelEditorFilesManager::Instance()->DeleteAll(selected); }); });
    LevelEditorFilesManager::Attempt([&] { LevelEditorFilesManager::Instance()->DuplicateAll(selected); });
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
}

} // namespace tarnwick
