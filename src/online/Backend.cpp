#include "online/Backend.h"
#include "core/foundation/GameVersionManager.h"
#include "core/settings/KeptOption.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "engine/web/Web.h"
#include "online/MultiplayerLoginManager.h"
#include "online/SteamAuthTicketVerifier.h"

namespace tarnwick
{

namespace
{
struct BackendCall
{
    std::string Operation, Fields;
    Backend::WhenDone WhenDone;
    bool IsAwaitedAtEnd = false;
    /// The login had expired, and has been renewed for this call.
    bool IsRepeated = false;
};

struct BackendSession
{
    /// Received at the login, and sent with all later requests.
    std::string Ticket;
    /// These wait for a new login.
    std::vector<BackendCall> Refused;
};
BackendSession& backendSession() { return App::Current().Kept<BackendSession>(); }

/// No valid answer is larger than this, and reading one must not delay a frame.
constexpr ParseLimits answerLimits{.Depth = 16, .Characters = Backend::LargestAnswer, .Values = 20'000};

void failWith(BackendAnswer& answer, BackendError error, std::string message)
{
    answer = {.Error = error, .ErrorName = EnumName(error), .ErrorMessage = std::move(message)};
}

void readRefusal(const Node& said, BackendAnswer& answer)
{
    const auto text = [&](std::string_view name)
    {
        const Node* field = said.Find(name);
        return field && field->Is(Node::Kind::Text) ? field->Text() : std::string();
    };
    answer.ErrorName = text("Error");
    answer.ErrorMessage = text("ErrorMessage");
    if (!EnumValue(answer.ErrorName, answer.Error) || answer.Error == BackendError::None)
        answer.Error = BackendError::Unknown;
    if (answer.ErrorName.empty())
        answer.ErrorName = EnumName(answer.Error);
    if (const Node* details = said.Find("ErrorDetails"); details && details->Is(Node::Kind::Record))
        for (const auto& [name, list] : details->Members())
        {
            std::vector<std::string>& texts = answer.ErrorDetails.emplace_back(name, std::vector<std::string>()).second;
            for (const Node& item : list.Items())
                texts.push_back(item.Text());
        }
}

BackendAnswer readAnswer(const WebAnswer& said)
{
    BackendAnswer answer;
    if (!said.Error.empty())
    {
        failWith(answer, BackendError::ConnectionError, said.Error);
        return answer;
    }
    const bool isRefusal = said.Status != 200;
    try
    {
        Node record = ParseJson(said.Body, "the backend's answer", answerLimits);
        if (!record.Is(Node::Kind::Record))
            throw DataError("the backend's answer", record.Line, "expected a record");
        if (isRefusal)
            readRefusal(record, answer);
        else
            answer.Result = std::move(record);
    }
    catch (const DataError& error)
    {
        // During an outage, a server in front of the backend may answer in a format of its own.
        const bool isOutage = said.Status >= 500;
        failWith(answer, isOutage ? BackendError::ServiceUnavailable : BackendError::ConnectionError, error.what());
    }
    return answer;
}

void finishCall(const BackendCall& call, const BackendAnswer& answer)
{
    try
    {
        call.WhenDone(answer);
    }
    catch (const DataError& error) // the game must survive invalid answers
    {
        TheLog().Warning(std::string("An answer from the backend is invalid: ") + error.what());
    }
}

void sendCall(BackendCall call);

/// Players may leave the game open for days, but a login is only valid for one.
void repeatAfterLogin(BackendCall call, const std::string& expiredTicket)
{
    BackendSession& session = backendSession();
    call.IsRepeated = true;
    if (session.Ticket != expiredTicket) // another call has renewed the login in the meantime
        return sendCall(std::move(call));
    session.Refused.push_back(std::move(call));
    if (session.Refused.size() > 1)
        return;
    SteamAuthTicketVerifier().LogIn(
        [](const BackendAnswer& login)
        {
            const std::optional<std::string> player = login.Text({"PlayFabId"});
            if (MultiplayerLoginManager* own = MultiplayerLoginManager::Instance(); own && player)
                own->OnLoggedIn(*player); // a new account, if the host has deleted the old one
            for (BackendCall& each : std::exchange(backendSession().Refused, {}))
                if (login.HasFailed())
                    finishCall(each, login);
                else
                    sendCall(std::move(each));
        });
}

void sendCall(BackendCall call)
{
    const std::string address = Backend::Address(), ticket = backendSession().Ticket;
    WebRequest request{.Body = call.Fields,
                       .Headers = {"Content-Type: application/json"},
                       .SecondsToWait = Backend::SecondsToWait,
                       .LargestAnswer = Backend::LargestAnswer,
                       .IsAwaitedAtEnd = call.IsAwaitedAtEnd};
    if (!address.empty())
        request.Url = address + "/" + call.Operation;
    if (!ticket.empty())
        request.Headers.push_back("Authorization: Bearer " + ticket);
    const auto onAnswer = [call = std::move(call), ticket, hasAddress = !address.empty()](const WebAnswer& said)
    {
        BackendAnswer answer = readAnswer(hasAddress ? said : WebAnswer{.Error = "no backend is set"});
        BackendSession& session = backendSession();
        const bool isPartOfLogin = call.Operation == "GetLoginChallenge" || call.Operation == "LoginWithSteam";
        if (const auto given = answer.Text({"SessionTicket"}))
        {
            session.Ticket = *given;
            std::erase_if(answer.Result.Members(),
                          [](const Node::Member& one) { return one.first == "SessionTicket"; });
        }
        else if (answer.ErrorName == "NotAuthenticated" && !ticket.empty() && !isPartOfLogin)
        {
            if (!call.IsRepeated && !GameVersionManager::IsMultiplayerServerBuild())
                return repeatAfterLogin(call, ticket);
            if (session.Ticket == ticket)
                session.Ticket.clear();
        }
        finishCall(call, answer);
    };
    App::Current().Get<Web>().Post(std::move(request), Callback<const WebAnswer&>(onAnswer));
}
} // namespace

std::optional<std::string> BackendAnswer::Text(std::initializer_list<std::string_view> path) const
{
    const Node* at = &Result;
    for (std::string_view name : path)
        if (at = at->Find(name); !at)
            return {};
    return at->Is(Node::Kind::Text) ? std::optional(at->Text()) : std::nullopt;
}

std::string Backend::Address() { return KeptAddress("backend", "online.backend"); }

std::string Backend::PlayerName()
{
    std::u32string name = ToCodePoints(Trim(KeptOption("name", "online.name")));
    std::erase_if(name, [](char32_t letter) { return letter < 32 || letter == 127; });
    name.resize(std::min<size_t>(name.size(), MostLettersInName));
    if (name.empty())
    {
        const auto number = std::stoul(NewGuid().substr(0, 8), nullptr, 16) % 9000 + 1000;
        App::Current().Preferences.Set("online.name", "Robot " + std::to_string(number));
        return App::Current().Preferences.Text("online.name");
    }
    return FromCodePoints(name);
}

bool Backend::IsLoggedIn() { return !backendSession().Ticket.empty(); }

void Backend::SetTicket(std::string ticket) { backendSession().Ticket = std::move(ticket); }

Node Backend::Fields(std::initializer_list<Node::Member> members)
{
    Node fields = Node::MakeRecord();
    fields.Members() = members;
    return fields;
}

Node Backend::Texts(const std::vector<std::string>& texts)
{
    Node list = Node::MakeList();
    for (const std::string& text : texts)
        list.Add(Node::Of(text));
    return list;
}

void Backend::Call(std::string_view operation, Node fields, WhenDone whenDone, bool isAwaitedAtEnd)
{
    sendCall({std::string(operation), WriteJson(fields), std::move(whenDone), isAwaitedAtEnd});
}

} // namespace tarnwick
