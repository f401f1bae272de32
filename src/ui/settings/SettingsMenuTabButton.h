#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Selectable;
class SettingsGroup;
class SettingsMenu;

class SettingsControllerTabNavigationSetter;

/// A tab of the settings. It shows its page and moves the focus there. Its parent is its place in the row of tabs.
class SettingsMenuTabButton : public Component
{
public:
    Ref<tarnwick::SettingsMenu> SettingsMenu;
    Ref<Object> ContentToShow;
    Ref<SettingsGroup> SettingsGroupTarget;
    Ref<Image> BGImage;
    Colour SelectedColor, UnselectedColor;
    float SelectedOffsetY = 0;
    bool ShowInDemoVersion = true;

    static void Describe(TypeOf<SettingsMenuTabButton>& type);

    void OnTabButtonClicked();
    /// Does nothing if the tab is inactive.
    void SetSelected(bool selected);
    bool IsSelected() const { return _isSelected; }
    void SetTabNavigationController(SettingsControllerTabNavigationSetter& target);
    /// Sets the control below the tab. Null changes nothing.
    void UpdateTabButtonNavigation(Selectable* selectableTarget);

    void OnCreated() override;

private:
    Ref<SettingsControllerTabNavigationSetter> _tabNavigationController;
    bool _isSelected = false;
};

/// Makes every tab lead down to the page that is shown.
class SettingsControllerTabNavigationSetter : public Component
{
public:
    /// If empty, the tabs below this object are used.
    std::vector<Ref<SettingsMenuTabButton>> TabButtons;

    static void Describe(TypeOf<SettingsControllerTabNavigationSetter>& type);

    void InitializeSetter();
    void UpdateTabButtonsState(Selectable* target);
};

} // namespace tarnwick
