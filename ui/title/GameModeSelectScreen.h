#pragma once

#include "ui/title/GameModeCardButton.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// A row of cards, one for each mode. The focus comes back to where it was, here and on the title screen.
class GameModeSelectScreen : public GamePanel
{
public:
    std::vector<GameModeCardData> GameModeData;
    Ref<GameModeCardButton> ButtonTemplate;
    Ref<Object> MainScreenBox, ButtonContainer;

    static void Describe(TypeOf<GameModeSelectScreen>& type);

    /// Makes the cards anew.
    void Show();
    void Hide() override;
    bool StepBack(const BackPress&) override;
    /// Off while a screen is open that a card has led to.
    void SetMainScreenVisible(bool visible);
    void SelectDefaultOrLastButton();

private:
    Ref<Object> _previouslySelectedTitleScreenItem;
    Ref<GameModeCardButton> _previouslySelectedMenuItem;
    std::vector<Ref<GameModeCardButton>> _buttons;
};

} // namespace tarnwick
