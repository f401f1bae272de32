#pragma once

#include "net/schema/GameMode.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

struct BackendAnswer;
class Label;
struct GameInfo;

/// A button that finds an open game in any of its modes, and joins it.
class QuickJoinMenu : public GamePanel
{
public:
    std::vector<GameMode> AcceptableGameModes;
    Ref<Object> JoinButton, Spinner;
    Ref<Label> ResultsLabel;

    static void Describe(TypeOf<QuickJoinMenu>& type);

    void OnJoinButtonClicked();

    void OnOpened() override;

private:
    void setSearching(bool searches);
    void onCheckingGameMode(GameMode mode);
    void onGameFound(const GameInfo& game);
    void onNothingFound(const BackendAnswer& error);

    bool _hasAddedEventListeners = false;
};

} // namespace tarnwick
