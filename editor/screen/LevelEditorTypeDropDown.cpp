#include "editor/screen/LevelEditorTypeDropDown.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Dropdown.h"
#include "level/document/LevelEditorDataManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void LevelEditorTypeDropDown::Describe(TypeOf<LevelEditorTypeDropDown>& type)
{
    type.Field("ModeDropdown", &LevelEditorTypeDropDown::ModeDropdown);
    type.Method("OnDropdownValueChanged", &LevelEditorTypeDropDown::OnDropdownValueChanged);
}

void LevelEditorTypeDropDown::Initialize()
{
    if (!std::exchange(_hasBeenTranslated, true))
        for (DropdownOption& option : ModeDropdown->Options)
            option.Text = Translated(option.Text);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorLevelOpened, this,
                                                     &LevelEditorTypeDropDown::refreshSelection);
    refreshSelection();
}

void LevelEditorTypeDropDown::refreshSelection()
{
    _isRefreshingValue = true;
    ModeDropdown->SetValue(static_cast<int>(LevelEditorDataManager::Instance()->GetLevelType()));
    ModeDropdown->RefreshShownValue();
    _isRefreshingValue = false;
}

void LevelEditorTypeDropDown::OnDropdownValueChanged()
{
    if (!_isRefreshingValue)
        LevelEditorDataManager::Instance()->SetLevelType(static_cast<LevelType>(ModeDropdown->Value()));
}

} // namespace tarnwick
