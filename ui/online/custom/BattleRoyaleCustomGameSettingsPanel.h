#pragma once

#include "engine/describe/TypeOf.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class BattleRoyaleWorkshopLevelDisplay;
class Rectangle;
class Toggle;

/// Where the host of a private game of last bot standing chooses its levels: the game's own, and those of other
/// players.
class BattleRoyaleCustomGameSettingsPanel : public GamePanel
{
public:
    Ref<BattleRoyaleWorkshopLevelDisplay> WorkshopItemDisplayTemplate;
    /// Within a list.
    Ref<Rectangle> WorkshopItemContainer;
    /// Seconds from one picture of a level to the next.
    float WaitBetweenImageLoads = 0.2f;
    Ref<Object> StartGameButton, ConnectingGraphic;
    Ref<Toggle> UseStandardLevelsToggle;
    /// May be none.
    Ref<Object> inviteCode;

    static void Describe(TypeOf<BattleRoyaleCustomGameSettingsPanel>& type);

    void Show();
    void Hide() override;
    void OnStartGameClicked();

    void OnOpened() override;
    void OnFrame() override;

private:
    void rebuildRows();

    std::vector<Ref<BattleRoyaleWorkshopLevelDisplay>> _displays;
    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
