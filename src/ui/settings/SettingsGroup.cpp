#include "ui/settings/SettingsGroup.h"

#include "core/foundation/GameVersionManager.h"
#include "core/input/navigation/ControllerSelectableNavigationSetter.h"
#include "editor/WorkshopService.h"
#include "engine/ui/Selectable.h"

namespace tarnwick
{

void SettingsGroup::Describe(TypeOf<SettingsGroup>& type)
{
    type.Field("ModifySelectableNavigation", &SettingsGroup::ModifySelectableNavigation);
    type.Field("GroupSelectables", &SettingsGroup::GroupSelectables);
}

const std::vector<Ref<Selectable>>& SettingsGroup::GetActiveSelectables()
{
    if (GroupSelectables.empty())
        Self().Walk(
            [this](Object& object)
            {
                Selectable* control = object.Find<Selectable>();
                if (control && control->Navigation != NavigationMode::None)
                    GroupSelectables.emplace_back(control);
                return !control; // a drop-down manages the rows of its list itself
            });
    _activeSelectables = GroupSelectables;
    std::erase_if(_activeSelectables, [](const Ref<Selectable>& control)
                  { return control->Name().find(SettingsItemsVisibilityController::HiddenMark) != std::string::npos; });
    return _activeSelectables;
}

void SettingsVerticalGroup::SetGroupNavigation()
{
    GetActiveSelectables();
    if (ModifySelectableNavigation)
        ControllerSelectableNavigationSetter::Chain(_activeSelectables, NavigationDirection::VERTICAL, false);
}

Selectable* SettingsVerticalGroup::GetFirstSelectable() const
{
    for (const Ref<Selectable>& control : _activeSelectables)
        if (control->Self().IsActive())
            return control;
    return _activeSelectables.empty() ? nullptr : _activeSelectables.front().Get();
}

void SettingsVerticalGroup::ConnectToTabButton(Selectable& tabButton)
{
    if (!_activeSelectables.empty())
        _activeSelectables.front()->Above = tabButton;
}

void SettingsItemsVisibilityController::Describe(TypeOf<SettingsItemsVisibilityController>& type)
{
    using T = SettingsItemsVisibilityController;
    type.Field("HideForAllList", &T::HideForAllList);
    type.Field("HideWithoutWorkshopList", &T::HideWithoutWorkshopList);
    type.Field("HideForAllConsolesList", &T::HideForAllConsolesList);
    type.Field("HideForSteamList", &T::HideForSteamList);
    type.Field("HideForSwitchList", &T::HideForSwitchList);
    type.Field("HideForXboxList", &T::HideForXboxList);
    type.Field("HideForPS4List", &T::HideForPS4List);
}

void SettingsItemsVisibilityController::SetVisibility()
{
    using Flavour = GameVersionManager;
    for (auto [applies, list] : {std::pair{true, &HideForAllList},
                                 {!WorkshopService::Current().IsThere(), &HideWithoutWorkshopList},
                                 {Flavour::IsConsoleBuild(), &HideForAllConsolesList},
                                 {Flavour::IsSteamBuild(), &HideForSteamList},
                                 {Flavour::IsSwitchBuild(), &HideForSwitchList},
                                 {Flavour::IsXboxOneBuild(), &HideForXboxList},
                                 {Flavour::IsPS4Build(), &HideForPS4List}})
        if (applies)
            for (const Ref<Object>& item : *list)
                SetVisibilityForChildren(*item);
}

void SettingsItemsVisibilityController::SetVisibilityForChildren(Object& target)
{
    target.Walk(
        [](Object& object)
        {
            object.Name.insert(0, HiddenMark);
            object.SetActive(false);
            return true;
        });
}

} // namespace tarnwick
