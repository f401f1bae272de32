#include "ui/online/QuickJoinMenu.h"

#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedStrings.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "online/GameModeExtensions.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void QuickJoinMenu::Describe(TypeOf<QuickJoinMenu>& type)
{
    using T = QuickJoinMenu;
    type.Field("AcceptableGameModes", &T::AcceptableGameModes);
    type.Field("JoinButton", &T::JoinButton);
    type.Field("Spinner", &T::Spinner);
    type.Field("ResultsLabel", &T::ResultsLabel);
    type.Method("OnJoinButtonClicked", &T::OnJoinButtonClicked);
}

void QuickJoinMenu::OnOpened()
{
    setSearching(false);
    ResultsLabel->Text = Translated("Find players quickly!");
}

void QuickJoinMenu::setSearching(bool searches)
{
    Spinner->SetActive(searches);
    JoinButton->SetActive(!searches);
}

void QuickJoinMenu::OnJoinButtonClicked()
{
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::QuickJoinCheckingGameMode, this,
                                                         &QuickJoinMenu::onCheckingGameMode);
    setSearching(true);
    // The focus moves on to a card, which would end the search.
    App::Current().Get<Interface>().IgnoreDoublePressOnPage();
    MultiplayerMatchmakingManager::Instance()->FindAnyOpenGame(
        AcceptableGameModes, Callback<const GameInfo&>(this, &QuickJoinMenu::onGameFound),
        Callback<const BackendAnswer&>(this, &QuickJoinMenu::onNothingFound));
}

void QuickJoinMenu::onCheckingGameMode(GameMode mode)
{
    ResultsLabel->Text = Translated("Checking:") + " " + Translated(EnumName(mode));
}

void QuickJoinMenu::onGameFound(const GameInfo& game)
{
    ResultsLabel->Text = Translated("Found game!!!");
    GameRequest request{.GameType = GameRequestTypeExtensions::GetGameRequestTypeFromGameModeString(game.GameMode)};
    // If the player cannot join this game, a new one begins, and that needs a challenge.
    if (request.GameType == GameRequestType::RandomCoopChallenge)
        return ChallengeManager::Instance()->JoinRandomPublicCoopChallenge(false);
    if (request.GameType != GameRequestType::RandomBattleRoyale)
        request.LobbyID = game.LobbyID;
    MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch(request);
}

void QuickJoinMenu::onNothingFound(const BackendAnswer& error)
{
    switch (error.Error)
    {
    case BackendError::None:
        ResultsLabel->Text = Translated("noOpenGames");
        break;
    case BackendError::ConnectionError:
        ResultsLabel->Text = error.ErrorMessage == "PingError" ? LocalizedStrings::MATCH_ERROR_PING_REGIONS()
                                                               : LocalizedStrings::CONNECTION_ERROR_NO_CONNECTION();
        break;
    case BackendError::ServiceUnavailable:
        ResultsLabel->Text = LocalizedStrings::CONNECTION_ERROR_NO_CONNECTION();
        break;
    default:
        ResultsLabel->Text = LocalizedStrings::ERROR() + " " + error.ErrorName;
    }
    setSearching(false);
}

} // namespace tarnwick
