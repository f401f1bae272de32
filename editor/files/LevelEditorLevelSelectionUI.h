#pragma once
#include "editor/files/LevelFileTree.h"

namespace tarnwick
{

/// Lets another panel ask for a level.
class LevelEditorLevelSelectionUI final : public LevelFileTree
{
public:
    static void Describe(TypeOf<LevelEditorLevelSelectionUI>& type) { type.Base<LevelFileTree>(); }

    /// Called once at the most: people may close it without a choice.
    void Show(const Callback<const LevelFileEntry&>& OnItemSelected);
    void Hide() override;
    void Populate();

private:
    void choose(const LevelFileEntry& level);

    Callback<const LevelFileEntry&> _onItemSelected;
};

} // namespace tarnwick
