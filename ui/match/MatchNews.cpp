#include "ui/match/MatchNews.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/MatchLeader.h"
#include "modes/WaitingWords.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void MatchNews::Describe(TypeOf<MatchNews>& type)
{
    type.Field("Panel", &MatchNews::Panel);
    type.Field("Text", &MatchNews::Text);
}

void MatchNews::OnFrame()
{
    if (TheSession().IsClient() && MatchLeader::Instance())
        lookWhoIsThere();
    const std::string silence = describeSilence();
    const std::string& news = !silence.empty() || Time().UnscaledNow > _newsEnd ? silence : _news;
    if (!news.empty())
        Text->Text = news;
    Panel->SetActive(!news.empty());
}

std::string MatchNews::describeSilence() const
{
    constexpr float longestPause = 2; // seconds
    const float silence = TheSession().Silence();
    return silence < longestPause ? std::string()
                                  : Format(Translated("connectionHangs"), static_cast<int>(std::floor(silence)));
}

void MatchNews::lookWhoIsThere()
{
    constexpr double timeToRead = 5;
    const MatchLeader& match = *MatchLeader::Instance();
    // During the warm-up of last bot standing, players come and go all the time, so that is no news.
    const bool matters = !GameModeManager::IsBattleRoyale() || (match.IsMatchStarted() && !match.IsMatchOver());
    for (MultiplayerPlayerInfoState* player : MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
    {
        if (player->IsDetached())
            continue;
        const bool isThere = !player->State()->IsDisconnected;
        const auto [known, isNew] = _players.emplace(player->State()->PlayFabID, isThere);
        if (std::exchange(known->second, isThere) == isThere || !matters)
            continue;
        _news = Format(Translated(isThere ? "playerIsBack" : "playerHasLeft"), WaitingWords::NameOf(*player));
        _newsEnd = Time().UnscaledNow + timeToRead;
    }
}

} // namespace tarnwick
