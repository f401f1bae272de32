#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Dropdown;

/// Chooses the game mode that the open level is made for.
class LevelEditorTypeDropDown final : public Component
{
public:
    /// Has one option for each LevelType, in the same order. The options are text ids.
    Ref<Dropdown> ModeDropdown;

    static void Describe(TypeOf<LevelEditorTypeDropDown>& type);

    void Initialize();
    void OnDropdownValueChanged();

private:
    void refresh();

    bool _isRefreshingValue = false;
};

} // namespace tarnwick
