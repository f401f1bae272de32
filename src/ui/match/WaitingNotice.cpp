#include "ui/match/WaitingNotice.h"
#include "core/settings/SettingsManager.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "modes/MatchLeader.h"

namespace tarnwick
{

void WaitingNotice::Describe(TypeOf<WaitingNotice>& type)
{
    type.Field("Panel", &WaitingNotice::Panel);
    type.Field("Text", &WaitingNotice::Text);
}

void WaitingNotice::OnFrame()
{
    constexpr double moment = 0.5;
    const MatchLeader* leader = TheSession().IsClient() ? MatchLeader::Instance() : nullptr;
    const std::string news =
        leader && !SettingsManager::Instance()->ShouldHideGameUI() ? leader->DescribeWait() : std::string();
    if (std::exchange(_news, news) != news)
        _since = Time().UnscaledNow;
    if (!news.empty() && Time().UnscaledNow < _since + moment)
        return;
    Text->Text = news;
    Panel->SetActive(!news.empty());
}

} // namespace tarnwick
