#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Selectable;

/// The controls of a page of the settings, for whoever goes through them with keys or a controller.
class SettingsGroup : public Component
{
public:
    /// Off: the controls keep the neighbours that their files give them.
    bool ModifySelectableNavigation = true;
    /// From top to bottom. Without any, those below its object.
    std::vector<Ref<Selectable>> GroupSelectables;

    static void Describe(TypeOf<SettingsGroup>& type);

    /// Those that this build has; see SettingsItemsVisibilityController.
    virtual const std::vector<Ref<Selectable>>& GetActiveSelectables();
    /// Where the focus comes down to from the tabs; may be none.
    virtual Selectable* GetFirstSelectable() const { return nullptr; }
    virtual void SetGroupNavigation() {}
    virtual void ConnectToTabButton(Selectable& /*tabButton*/) {}

protected:
    std::vector<Ref<Selectable>> _activeSelectables;
};

/// One below the other.
class SettingsVerticalGroup : public SettingsGroup
{
public:
    Selectable* GetFirstSelectable() const override;
    void SetGroupNavigation() override;
    void ConnectToTabButton(Selectable& tabButton) override;
};

/// Hides the items of the settings that this build has no use for, for good.
class SettingsItemsVisibilityController : public Component
{
public:
    /// Stands before the name of each of them, and of all below it.
    static constexpr std::string_view HiddenMark = "[DISABLED]";

    std::vector<Ref<Object>> HideForAllList;
    std::vector<Ref<Object>> HideForAllConsolesList, HideForSteamList, HideForSwitchList, HideForXboxList,
        HideForPS4List;

    static void Describe(TypeOf<SettingsItemsVisibilityController>& type);

    void SetVisibility();
    static void SetVisibilityForChildren(Object& target);
};

} // namespace tarnwick
