#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Selectable;

/// The controls on one page of the settings, for navigation with keys or a controller.
class SettingsGroup : public Component
{
public:
    /// If false, the controls keep the neighbours that their files specify.
    bool ModifySelectableNavigation = true;
    /// From top to bottom. If empty, the controls below this object are used.
    std::vector<Ref<Selectable>> GroupSelectables;

    static void Describe(TypeOf<SettingsGroup>& type);

    /// The controls that exist in this build; see SettingsItemsVisibilityController.
    virtual const std::vector<Ref<Selectable>>& GetActiveSelectables();
    /// The control that gets the focus when moving down from the tabs. May be null.
    virtual Selectable* GetFirstSelectable() const { return nullptr; }
    virtual void SetGroupNavigation() {}
    virtual void ConnectToTabButton(Selectable& /*tabButton*/) {}

protected:
    std::vector<Ref<Selectable>> _activeSelectables;
};

/// A group whose controls are arranged vertically.
class SettingsVerticalGroup : public SettingsGroup
{
public:
    Selectable* GetFirstSelectable() const override;
    void SetGroupNavigation() override;
    void ConnectToTabButton(Selectable& tabButton) override;
};

/// Permanently hides the settings that do not apply to this build.
class SettingsItemsVisibilityController : public Component
{
public:
    /// Prefix for the names of hidden settings and of everything below them.
    static constexpr std::string_view HiddenMark = "[DISABLED]";

    std::vector<Ref<Object>> HideForAllList;
    /// For builds without a service for players' levels; see WorkshopService.
    std::vector<Ref<Object>> HideWithoutWorkshopList;
    std::vector<Ref<Object>> HideForAllConsolesList, HideForSteamList, HideForSwitchList, HideForXboxList,
        HideForPS4List;

    static void Describe(TypeOf<SettingsItemsVisibilityController>& type);

    void SetVisibility();
    static void SetVisibilityForChildren(Object& target);
};

} // namespace tarnwick
