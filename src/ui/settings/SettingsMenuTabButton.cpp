#include "ui/settings/SettingsMenuTabButton.h"

#include "core/foundation/GameVersionManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selectable.h"
#include "ui/settings/SettingsGroup.h"
#include "ui/settings/SettingsMenu.h"

namespace tarnwick
{

void SettingsMenuTabButton::Describe(TypeOf<SettingsMenuTabButton>& type)
{
    using T = SettingsMenuTabButton;
    type.Field("SettingsMenu", &T::SettingsMenu);
    type.Field("ContentToShow", &T::ContentToShow);
    type.Field("SettingsGroupTarget", &T::SettingsGroupTarget);
    type.Field("BGImage", &T::BGImage);
    type.Field("SelectedColor", &T::SelectedColor);
    type.Field("UnselectedColor", &T::UnselectedColor);
    type.Field("SelectedOffsetY", &T::SelectedOffsetY);
    type.Field("ShowInDemoVersion", &T::ShowInDemoVersion);
    type.Method("OnTabButtonClicked", &T::OnTabButtonClicked);
}

void SettingsMenuTabButton::OnCreated()
{
    if (!GameVersionManager::IsDemoVersion() || ShowInDemoVersion)
        return;
    Self().Parent()->SetActive(false);
    const Selectable& button = *Find<Selectable>();
    if (button.LeftOf)
        button.LeftOf->RightOf = button.RightOf;
    if (button.RightOf)
        button.RightOf->LeftOf = button.LeftOf;
}

void SettingsMenuTabButton::OnTabButtonClicked() { SettingsMenu->ShowContentsForTab(*this); }

void SettingsMenuTabButton::SetTabNavigationController(SettingsControllerTabNavigationSetter& target)
{
    _tabNavigationController = target;
}

void SettingsMenuTabButton::SetSelected(bool selected)
{
    if (!Self().IsActive())
        return;
    _isSelected = selected;
    BGImage->Tint = selected ? SelectedColor : UnselectedColor;
    Rectangle& element = *Find<Rectangle>();
    element.SetAnchoredPosition({element.AnchoredPosition().X, selected ? SelectedOffsetY : 0});
    Selectable& button = *Find<Selectable>();
    button.TakesFirstFocus = selected;
    if (!selected)
        return;
    _tabNavigationController->UpdateTabButtonsState(SettingsGroupTarget->GetFirstSelectable());
    SettingsGroupTarget->ConnectToTabButton(button);
}

void SettingsMenuTabButton::UpdateTabButtonNavigation(Selectable* selectableTarget)
{
    if (selectableTarget && Self().IsActive())
        Find<Selectable>()->Below = selectableTarget;
}

void SettingsControllerTabNavigationSetter::Describe(TypeOf<SettingsControllerTabNavigationSetter>& type)
{
    type.Field("TabButtons", &SettingsControllerTabNavigationSetter::TabButtons);
}

void SettingsControllerTabNavigationSetter::InitializeSetter()
{
    if (TabButtons.empty())
        for (SettingsMenuTabButton* tab : Self().AllBelow<SettingsMenuTabButton>())
            TabButtons.emplace_back(tab);
    Selectable* before = nullptr;
    for (const Ref<SettingsMenuTabButton>& tab : TabButtons)
    {
        tab->SetTabNavigationController(*this);
        if (!tab->Self().Parent()->IsActiveSelf()) // does not exist in this build
            continue;
        // Without these links, the focus would move from a tab to rows that are scrolled out of sight behind the next
        // tab.
        Selectable& button = *tab->Find<Selectable>();
        button.LeftOf = before;
        if (before)
            before->RightOf = button;
        before = &button;
    }
}

void SettingsControllerTabNavigationSetter::UpdateTabButtonsState(Selectable* target)
{
    for (const Ref<SettingsMenuTabButton>& tab : TabButtons)
        tab->UpdateTabButtonNavigation(target);
}

} // namespace tarnwick
