#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Selectable;

enum class NavigationDirection
{
    HORIZONTAL = 0,
    VERTICAL = 1
};

/// Links controls into a chain along which the focus goes.
class ControllerSelectableNavigationSetter : public Component
{
public:
    std::vector<Ref<Selectable>> SelectableList;
    NavigationDirection Direction = NavigationDirection::VERTICAL;
    /// The last leads to the first.
    bool Wrap = false;

    static void Describe(TypeOf<ControllerSelectableNavigationSetter>& type);

    /// Gives each of them these two neighbours and no others.
    static void Chain(const std::vector<Ref<Selectable>>& controls, NavigationDirection direction, bool wrap);

    /// Once in its life; later changes of the list do not count.
    void UpdateNavigationForController();
    /// The other list comes below this one.
    void JoinWithNavigationSetter(ControllerSelectableNavigationSetter& target);
    /// For all of the list; null leaves a direction as it is.
    void OverrideNavigationDirectionForCollection(Selectable* up, Selectable* down, Selectable* left,
                                                  Selectable* right);

    void OnEnabled() override;

private:
    bool _isSet = false;
};

} // namespace tarnwick
