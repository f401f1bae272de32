#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Dropdown;

/// For what the open level is made.
class LevelEditorTypeDropDown final : public Component
{
public:
    /// An option for each LevelType, in that order; their texts are ids.
    Ref<Dropdown> ModeDropdown;

    static void Describe(TypeOf<LevelEditorTypeDropDown>& type);

    void Initialize();
    void OnDropdownValueChanged();

private:
    void refreshSelection();

    bool _isRefreshingValue = false, _hasBeenTranslated = false;
};

} // namespace tarnwick
