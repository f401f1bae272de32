#include "editor/screen/LevelEditorTypeDropDown.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizationManager.h"
#include "engine/ui/Dropdown.h"
#include "level/document/LevelEditorDataManager.h"

namespace tarnwick
{

void LevelEditorTypeDropDown::Describe(TypeOf<LevelEditorTypeDropDown>& type)
{
    type.Field("ModeDropdown", &LevelEditorTypeDropDown::ModeDropdown);
    type.Method("OnDropdownValueChanged", &LevelEditorTypeDropDown::OnDropdownValueChanged);
}

void LevelEditorTypeDropDown::Initialize()
{
    for (Event<> event : {GlobalEvents::LevelEditorLevelOpened, GlobalEvents::UILanguageChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this, &LevelEditorTypeDropDown::refresh);
    refresh();
}

void LevelEditorTypeDropDown::refresh()
{
    _isRefreshingValue = true;
    ModeDropdown->Options = LocalizationManager::Instance()->GetTranslatedOptionData(*ModeDropdown);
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
