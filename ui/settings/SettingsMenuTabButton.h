#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Selectable;
class SettingsGroup;
class SettingsMenu;

class SettingsControllerTabNavigationSetter;

/// A tab of the settings: shows its page, and leads the focus there. Its parent is its place in the bar.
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
    /// Nothing happens to one that is not active.
    void SetSelected(bool selected);
    bool IsSelected() const { return _isSelected; }
    void SetTabNavigationController(SettingsControllerTabNavigationSetter& target);
    /// What lies below it from now on; null changes nothing.
    void UpdateTabButtonNavigation(Selectable* selectableTarget);

    void OnCreated() override;

private:
    Ref<SettingsControllerTabNavigationSetter> _tabNavigationController;
    bool _isSelected = false;
};

/// Lets every tab lead down into the page that is shown.
class SettingsControllerTabNavigationSetter : public Component
{
public:
    /// Without any, those below its object.
    std::vector<Ref<SettingsMenuTabButton>> TabButtons;

    static void Describe(TypeOf<SettingsControllerTabNavigationSetter>& type);

    void InitializeSetter();
    void UpdateTabButtonsState(Selectable* target);
};

} // namespace tarnwick
