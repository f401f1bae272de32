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

/// Links controls into a chain that the focus moves along.
class ControllerSelectableNavigationSetter : public Component
{
public:
    std::vector<Ref<Selectable>> SelectableList;
    NavigationDirection Direction = NavigationDirection::VERTICAL;
    /// True if the last control leads back to the first.
    bool Wrap = false;

    static void Describe(TypeOf<ControllerSelectableNavigationSetter>& type);

    /// Sets the neighbours of every control to the ones before and after it, and clears all others.
    static void Chain(const std::vector<Ref<Selectable>>& controls, NavigationDirection direction, bool wrap);

    /// Only works the first time. Later changes to the list have no effect.
    void UpdateNavigationForController();
    /// Links this list to another one below it.
    void JoinWithNavigationSetter(ControllerSelectableNavigationSetter& target);
    /// Applies to the whole list. A null argument leaves that direction unchanged.
    void OverrideNavigationDirectionForCollection(Selectable* up, Selectable* down, Selectable* left,
                                                  Selectable* right);

    void OnEnabled() override;

private:
    bool _isSet = false;
};

} // namespace tarnwick
