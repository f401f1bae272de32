/*
 * Rewrites the neighbour links of interface controls so that directional focus follows a list. On
 * console builds, enabling the component chains its list once, and _isSet blocks later runs.
 * Joining two lists and overriding a direction edit individual links on top of that chain. Both
 * must come after the chaining, because Chain() first clears all four links of each control.
 */
#include "core/input/navigation/ControllerSelectableNavigationSetter.h"

#include "core/foundation/GameVersionManager.h"
#include "engine/ui/Selectable.h"

namespace tarnwick
{

void ControllerSelectableNavigationSetter::Describe(TypeOf<ControllerSelectableNavigationSetter>& type)
{
    type.Field("SelectableList", &ControllerSelectableNavigationSetter::SelectableList);
    type.Field("Direction", &ControllerSelectableNavigationSetter::Direction);
    type.Field("Wrap", &ControllerSelectableNavigationSetter::Wrap);
}

void ControllerSelectableNavigationSetter::OnEnabled()
{
    if (GameVersionManager::IsConsoleBuild())
        UpdateNavigationForController();
}

void ControllerSelectableNavigationSetter::Chain(const std::vector<Ref<Selectable>>& controls,
                                                 NavigationDirection direction, bool wrap)
{
    const bool isVertical = direction == NavigationDirection::VERTICAL;
    const size_t count = controls.size();
    for (size_t i = 0; i < count; ++i)
    {
        Selectable& control = *controls[i];
        control.Navigation = NavigationMode::Explicit;
        control.Above = control.Below = control.LeftOf = control.RightOf = nullptr;
        // Adding count before subtracting keeps the unsigned index from going below zero. With
        // three controls and wrap, control 0 gets (0 + 3 - 1) % 3 = 2 as its predecessor; without
        // wrap it gets none. A single wrapped control links to itself.
        if (wrap || i > 0)
            (isVertical ? control.Above : control.LeftOf) = controls[(i + count - 1) % count];
        if (wrap || i + 1 < count)
            (isVertical ? control.Below : control.RightOf) = controls[(i + 1) % count];
    }
}

void ControllerSelectableNavigationSetter::UpdateNavigationForController()
{
    // The empty test comes first, so an empty list does not use up the single run and can still be
    // filled and chained later.
    if (!SelectableList.empty() && !std::exchange(_isSet, true))
        Chain(SelectableList, Direction, Wrap);
}

void ControllerSelectableNavigationSetter::JoinWithNavigationSetter(ControllerSelectableNavigationSetter& target)
{
    if (SelectableList.empty() || target.SelectableList.empty())
        return;
    Selectable* first = target.SelectableList.front();
    first->Above = SelectableList.back();
    // In a column only the last control leads down to the target. In a row every control does,
    // since each of them lies on the edge facing the target.
    if (Direction == NavigationDirection::VERTICAL)
        SelectableList.back()->Below = first;
    else
        OverrideNavigationDirectionForCollection(nullptr, first, nullptr, nullptr);
}

void ControllerSelectableNavigationSetter::OverrideNavigationDirectionForCollection(Selectable* up, Selectable* down,
                                                                                    Selectable* left, Selectable* right)
{
    for (const Ref<Selectable>& control : SelectableList)
        for (auto [link, target] : {std::pair{&control->Above, up},
                                    {&control->Below, down},
                                    {&control->LeftOf, left},
                                    {&control->RightOf, right}})
            if (target)
                *link = target;
}

} // namespace tarnwick
