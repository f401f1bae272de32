#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/ui/Dropdown.h"
#include "level/document/LevelEditorLevelData.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A level's sets of enemies.
class DifficultyConfigurationPanel : public GamePanel
{
public:
    void Initialize() { NotYet(); }
    void HideIfOpen() { NotYet(); }

    static std::vector<DropdownOption> GetDropDownOptionData(const LevelEditorLevelData& levelData)
    {
        NotYet();
        std::vector<DropdownOption> options;
        for (const LevelEditorDifficultyData& one : levelData.DifficultyConfigurations)
            options.push_back({std::to_string(options.size() + 1) + " - " + EnumName(one.DifficultyTier)});
        return options;
    }
    static std::string GetCostLabelText(const std::vector<EnemyCount>&)
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
