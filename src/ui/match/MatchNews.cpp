#include "ui/match/MatchNews.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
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
    type.Field("KeepsBelow", &MatchNews::KeepsBelow);
}

void MatchNews::OnFrame()
{
    if (TheSession().IsClient() && MatchLeader::Instance())
        lookWhoIsThere();
    const std::string silence = describeSilence();
    const std::string& news = !silence.empty() || Time().UnscaledNow > _newsEnd ? silence : _news;
    if (!news.empty())
    {
        Text->Text = news;
        takePlace();
    }
    Panel->SetActive(!news.empty());
}

void MatchNews::takePlace()
{
    constexpr float gap = 4;
    Rectangle& frame = *Find<Rectangle>();
    const float edge = frame.OnCanvas()->Height();
    float top = edge - gap;
    for (const Rectangle* shown : KeepsBelow)
        if (const float bottom = shown->Position().Y + shown->Area().Y;
            shown->Self().IsActive() && bottom + shown->Height() > top - frame.Height())
            top = bottom - gap;
    frame.SetAnchoredPosition({0, top - edge});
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
