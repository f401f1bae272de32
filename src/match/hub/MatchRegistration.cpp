/*
 * Keeps the backend informed about the running match, and ends the session when the server has
 * waited too long for players. OnFrame drives this about four times a second: it sends stored
 * victories, checks whether the match is done, and then reports the match if something has changed
 * or five seconds have passed. The answer arrives in onReported, which can send players away, end
 * the session or draw a new match ID. Reports and victories have separate flags for a pending
 * call, so neither holds up the other.
 */
#include "match/hub/MatchRegistration.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Secret.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "modes/MatchLeader.h"
#include "online/Backend.h"
#include "online/GameModeExtensions.h"
#include "online/PlayFabPlayerDataManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "twitch/VersionNumberManager.h"

namespace tarnwick
{

namespace
{
constexpr double secondsBetweenLooks = 0.25, secondsBetweenReports = 5, secondsForTheFirst = 90, secondsAlone = 20,
                 secondsAfterMatch = 120;

const MatchServerSettings::Registered& registered() { return MatchServer::Settings().AtBackend; }

Node recordOfTags(const std::map<std::string, std::string>& tags)
{
    Node record = Node::MakeRecord();
    for (const auto& [name, value] : tags)
        record.Add(name, Node::Of(value));
    return record;
}

/// Limits the log, so that someone who keeps sending invalid tickets cannot fill the disk.
struct TurnedAway
{
    int Count = 0;
    double NextLine = 0;
};

void logTurnedAway(const std::string& reason)
{
    // NextLine starts at 0, so the first refusal is logged at once. If that happens at second 10
    // and 40 more follow before second 70, the next one at second 71 logs a count of 41, because
    // the exchange sets the count back to 0 with each line.
    TurnedAway& these = App::Current().Kept<TurnedAway>();
    ++these.Count;
    if (Time().UnscaledNow < these.NextLine)
        return;
    TheLog().Message("Players turned away: " + std::to_string(std::exchange(these.Count, 0)) +
                     "; reason for the last one: " + reason);
    these.NextLine = Time().UnscaledNow + 60;
}

/// Victories are stored separately for each backend.
std::string folderOfWins()
{
    // Programs that use the same saves folder and backend address arrive at the same folder here.
    // That is how readWins finds the files that AddWin wrote in an earlier program.
    return App::Current().Settings.Saves + "/wins/" + Secret::Hash(Backend::Address()).substr(0, 16);
}

// Players who have disconnected still have an info state, so one pass over the states serves for
// both groups. Detached states belong to neither.
std::vector<std::string> playersWho(bool haveLeft)
{
    std::vector<std::string> players;
    for (const MultiplayerPlayerInfoState* player : MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
        if (!player->IsDetached() && player->State()->IsDisconnected == haveLeft)
            players.push_back(player->State()->PlayFabID);
    return players;
}
} // namespace

// _lastPlayed is initialised from _started, so _started must stay declared before it in the class.
MatchRegistration::MatchRegistration(MultiplayerMatchManager& match)
    : _match(match), _started(Time().UnscaledNow), _lastPlayed(_started)
{
    readWins();
    // The ID must exist before the first OnFrame, because an empty one makes the match count as
    // public in the report.
    if (GameModeExtensions::IsGameModeStringInvite(match.GetGameModeString()))
        drawMatchID();
    // Each failure event asks again five seconds later, so a backend that is down for a while does
    // not leave the server without levels. The lambda is captured by value because it is a local
    // of the constructor and is needed after it ends.
    const auto askForLevels = [] { PlayfabLevelDownloadManager::Instance()->RefreshLevelsAndDownloadThem(); };
    GlobalEventManager::Instance()->AddEventListener(
        GlobalEvents::PlayfabTitleDataFail,
        Callback<>(match, [&match, askForLevels] { match.After(secondsBetweenReports, askForLevels); }));
    askForLevels();
}

// --- Identifying players ---

void MatchRegistration::Identify(const ConnectProtocolToken& token, const MatchServerSettings::Introduction& whenKnown)
{
    const auto onAnswer = [whenKnown](const BackendAnswer& answer)
    {
        // Stays empty if the backend refuses the ticket or its answer cannot be read. whenKnown is
        // called in either case, since the join request is postponed until then and would
        // otherwise remain undecided.
        std::optional<PlayerIdentity> identity;
        try
        {
            if (!answer.HasFailed())
            {
                identity = answer.Read<PlayerIdentity>();
                PlayFabPlayerDataManager::Instance()->SetExclusiveEmotes(identity->PlayFabID,
                                                                         answer.Text({"ExclusiveEmotes"}).value_or(""));
            }
        }
        catch (const DataError& error)
        {
            TheLog().Warning(error.what());
        }
        if (!identity)
            logTurnedAway(answer.ErrorText());
        whenKnown(identity);
    };
    Backend::Call(
        "RedeemMatchmakerTicket",
        Backend::Fields({{"Ticket", Node::Of(token.MatchMakingTicket)}, {"LobbyID", Node::Of(registered().LobbyID)}}),
        Backend::WhenDone(onAnswer));
}

void MatchRegistration::OnConnected(const PlayerIdentity& identity)
{
    _hasAnybodyCome = true;
    std::vector<std::string>& administrators = MatchServer::Settings().Administrators;
    // Erasing first keeps a returning administrator from being listed twice, and removes a player
    // who is no longer one.
    std::erase(administrators, identity.PlayFabID);
    if (identity.IsAdministrator)
        administrators.push_back(identity.PlayFabID);
}

// --- How players find the match ---

void MatchRegistration::drawMatchID()
{
    // Without letters and digits that are easily confused.
    constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    // Eight hexadecimal digits give a 32-bit number. There are 32 letters, so each step uses up
    // five bits and four steps use 20, which makes 1,048,576 possible codes. For example, 33 gives
    // index 1, then 1, 0 and 0, which is "BBAA".
    uint64_t chance = std::stoull(NewGuid().substr(0, 8), nullptr, 16);
    _matchID.clear();
    for (int i = 0; i < 4; ++i, chance /= letters.size())
        _matchID += letters[chance % letters.size()];
}

std::map<std::string, std::string> MatchRegistration::tags(const std::vector<std::string>& there) const
{
    std::map<std::string, std::string> tags;
    const std::string& mode = _match.GetGameModeString();
    const MatchLeader* leader = MatchLeader::Instance();
    // While there is no MatchLeader, the tag is left out, so a match that is still being prepared
    // is not reported as in progress.
    if (leader && (!leader->IsOpenForMatchmaking() || leader->IsMatchOver()))
        tags["InProgress"] = "1";
    if (!_matchID.empty())
        tags["MatchID"] = _matchID;
    if (!registered().ChallengeID.empty())
        tags["ChallengeID"] = registered().ChallengeID;
    if (GameModeExtensions::IsBlockingEnabledForGameMode(mode))
        for (const std::string& player : there)
            tags[player] = "Joined"; // the backend adds everyone whom they have blocked
    return tags;
}

void MatchRegistration::OnFrame()
{
    const double now = Time().UnscaledNow;
    if (!TheSession().IsServer() || TheSession().IsLeaving() || now < _nextLook)
        return;
    _nextLook = now + secondsBetweenLooks;
    // Victories and the end of the match come before the test of _isReporting, so they are dealt
    // with even while the backend still owes an answer to the last report.
    sendWins();
    const std::vector<std::string> there = playersWho(false);
    endWhenDone(!there.empty());
    if (_isReporting)
        return;
    const MatchServerSettings::Registered& known = registered();
    // Absent players are listed only if there is a match ID. For a public match the list is empty.
    Node fields = Backend::Fields(
        {{"LobbyID", Node::Of(known.LobbyID)},
         {"BuildVersion", Node::Of(VersionNumberManager::Instance()->GetVersionString())},
         {"GameMode", Node::Of(_match.GetGameModeString())},
         {"Region", Node::Of(known.Region)},
         {"MaxPlayers", Node::Of(int64_t(GameModeExtensions::GetMaxPlayers(_match.GetGameModeString())))},
         {"Address", Node::Of(known.Address)},
         {"Tags", recordOfTags(tags(there))},
         {"PlayerUserIds", Backend::Texts(there)},
         {"AbsentUserIds", Backend::Texts(_matchID.empty() ? std::vector<std::string>() : playersWho(true))}});
    // RunTime is added after this text is compared, because it would make the text differ from
    // second to second. After a report at second 10, an unchanged match is reported again at
    // second 15, but a player who joins at second 11 is reported at the next look, provided that
    // the last answer has arrived.
    const std::string news = WriteJson(fields);
    if (news == _reported && now < _nextReport)
        return;
    _reported = news;
    _isReporting = true;
    _nextReport = now + secondsBetweenReports;
    fields.Add("RunTime", Node::Of(int64_t(now - _started)));
    Backend::Call("RegisterGame", std::move(fields),
                  Backend::WhenDone(_match, [this](const BackendAnswer& answer) { onReported(answer); }));
}

void MatchRegistration::onReported(const BackendAnswer& answer)
{
    // Must come before the early returns below. If it stayed set, OnFrame would send no further
    // reports.
    _isReporting = false;
    // Logs only when the state changes: two failures followed by a success give two lines, not
    // three.
    if (std::exchange(_isUnheard, answer.HasFailed()) != answer.HasFailed())
        TheLog().Message(_isUnheard ? "The backend cannot be informed about this match: " + answer.ErrorText()
                                    : "The backend is informed about this match again");
    if (_isUnheard)
        return;
    if (const Node* banned = answer.Result.Find("BannedUserIds"))
        for (const Node& player : banned->Items())
            _match.Server().SendAway(player.Text());
    // Once somebody has connected, the request to end is ignored, even if the server is empty
    // again.
    if (const Node* mustEnd = answer.Result.Find("MustEnd"); mustEnd && mustEnd->Bool() && !_hasAnybodyCome)
        return TheSession().Leave("nobody has joined, and others need the server");
    const Node* isTaken = answer.Result.Find("IsMatchIDTaken");
    if (_matchID.empty() || !isTaken || !isTaken->Bool())
        return;
    // The changed tag makes the next report differ from the last one, so OnFrame sends the new ID
    // without waiting out the five seconds. The host was given the old code and needs the new one.
    drawMatchID();
    _match.Server().SendCodeToHost();
}

// --- Victories ---

/// Reads the victories that earlier programs could not report.
void MatchRegistration::readWins()
{
    for (const std::string& file : Files::List(folderOfWins(), "*.json"))
        try
        {
            // A file that cannot be read or parsed throws before anything is added to the list.
            // The try block is inside the loop, so the remaining files are still read.
            _wins.push_back({file, ParseJson(Files::ReadText(file), file)});
        }
        catch (const std::exception&) // another server has just reported it
        {
        }
}

/// The report is sent until the backend confirms it. Thanks to its id it is counted only once.
void MatchRegistration::AddWin(const std::string& playFabID)
{
    const std::string id = NewGuid();
    Win& win = *_wins.insert(_wins.begin(), {.File = folderOfWins() + "/" + id + ".json"});
    win.Report = Backend::Fields({{"PlayFabId", Node::Of(playFabID)},
                                  {"StatisticName", Node::Of(std::string("LastBotStandingWinsLive"))},
                                  {"Value", Node::Of(int64_t(1))},
                                  {"ReportId", Node::Of(id)}});
    try
    {
        // Saved before it is sent, so the file already exists when the answer deletes it. If
        // saving fails, the victory stays in _wins and is still reported from memory.
        Files::SavePrivateText(win.File, WriteJson(win.Report));
    }
    catch (const std::runtime_error& error)
    {
        TheLog().Warning(
            std::string(
                "A victory cannot be saved, and is lost if this program ends before the backend has counted it: ") +
            error.what());
    }
    // A new victory does not wait out the delay that an earlier failure has set.
    _nextWin = 0;
    sendWins();
}

void MatchRegistration::sendWins()
{
    if (_wins.empty() || _isSendingWin || Time().UnscaledNow < _nextWin)
        return;
    _isSendingWin = true;
    // The answer finds its victory by file name, because AddWin may have put a newer one at the
    // front in the meantime.
    const auto onAnswer = [this, file = _wins.front().File](const BackendAnswer& answer)
    {
        _isSendingWin = false;
        if (answer.HasFailed() && answer.ErrorName != "InvalidParams") // invalid reports are dropped
        {
            _nextWin = Time().UnscaledNow + secondsBetweenReports;
            return;
        }
        Files::Delete(file);
        std::erase_if(_wins, [&file](const Win& win) { return win.File == file; });
        // Sends the next victory as soon as this one is settled, until the list is empty.
        sendWins();
    };
    Backend::Call("IncreasePlayerStatistic", _wins.front().Report, Backend::WhenDone(_match, onAnswer), true);
}

// --- End of the match ---

void MatchRegistration::endWhenDone(bool isAnybodyThere)
{
    const double now = Time().UnscaledNow;
    // Once the match is over, _lastPlayed stands still even if players remain. They have 120
    // seconds, but if the last of them leaves after 30, the limit drops to 20 and the session ends
    // at the next look.
    if (isAnybodyThere && !_match.IsMatchOver())
        _lastPlayed = now;
    const double patience = isAnybodyThere ? secondsAfterMatch : _hasAnybodyCome ? secondsAlone : secondsForTheFirst;
    if (now - _lastPlayed > patience)
        TheSession().Leave(isAnybodyThere    ? "the match is over"
                           : _hasAnybodyCome ? "everybody has left"
                                             : "nobody has joined");
}

void MatchRegistration::OnShutdown()
{
    // No callback is passed, so a failure of this call goes unnoticed here.
    Backend::Call("EndGame", Backend::Fields({{"LobbyID", Node::Of(registered().LobbyID)}}), {}, true);
}

} // namespace tarnwick
