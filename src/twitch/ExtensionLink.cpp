#include "twitch/ExtensionLink.h"
#include "engine/describe/Record.h"
#include "engine/web/Web.h"
#include "engine/world/App.h"
#include "online/SteamAuthTicketVerifier.h"

namespace tarnwick
{

namespace
{
constexpr ParseLimits answerLimits{.Depth = 16, .Characters = 1 << 18, .Values = 20'000};
/// Maximum number of pending replies. If the backend has not listened for that long, more of them are pointless.
constexpr size_t mostTold = 1000;
} // namespace

std::shared_ptr<ExtensionLink::Question> ExtensionLink::ask(std::string_view operation, const Node& fields,
                                                            bool isLast) const
{
    const auto question = std::make_shared<Question>();
    const auto onAnswer = [question](const WebAnswer& said)
    {
        question->IsOver = true;
        question->IsGood = said.Error.empty() && said.Status / 100 == 2;
        question->Answer = said.Body;
    };
    App::Current().Get<Web>().Post({.Url = _address + "/" + std::string(operation),
                                    .Body = WriteJson(fields),
                                    .Headers = {"Content-Type: application/json", "Authorization: Bearer " + _ticket},
                                    .SecondsToWait = 75, // the server may wait up to a minute for something to happen
                                    .LargestAnswer = answerLimits.Characters,
                                    .IsAwaitedAtEnd = isLast},
                                   Callback<const WebAnswer&>(onAnswer));
    return question;
}

std::shared_ptr<ExtensionLink::Question> ExtensionLink::signIn() const
{
    Node streamer = Node::MakeRecord();
    streamer.Add("twitchUsername", Node::Of(_streamer));
    return ask("Register", streamer);
}

std::shared_ptr<ExtensionLink::Question> ExtensionLink::write(std::vector<EventResponse> changes, bool isLast) const
{
    Writer writer(App::Current().Types, false);
    return ask("Write", ValueOps<ExtensionChanges>::Write(writer, {.changes = std::move(changes)}), isLast);
}

template <class T>
bool ExtensionLink::read(const Question& question, T& into)
{
    if (!question.IsGood)
        return false;
    try
    {
        constexpr const char* what = "the extension's answer";
        Reader reader(App::Current().Types, what);
        if (!question.Answer.empty()) // otherwise there is nothing new
            ValueOps<T>::Read(reader, ParseJson(question.Answer, what, answerLimits), into);
        return true;
    }
    catch (const DataError& error)
    {
        TheLog().Warning(error.what());
        return false;
    }
}

void ExtensionLink::Open(const std::string& address, const std::string& twitchUsername, Callback<bool> whenTried)
{
    Close();
    _address = address;
    _ticket = SteamAuthTicketVerifier::TicketFor(address, "extension ");
    _isOpen = true;
    if (std::exchange(_streamer, twitchUsername) != twitchUsername)
        _last.clear();
    _listening = _owner.Start(listen(std::move(whenTried)));
    _speaking = _owner.Start(speak());
}

void ExtensionLink::Close()
{
    _listening.Stop();
    _speaking.Stop();
    _isOpen = false;
    std::vector<EventResponse> changes = takeUnsaid();
    if (std::exchange(_isConnected, false) && !changes.empty())
        write(std::move(changes), true);
}

Routine ExtensionLink::listen(Callback<bool> whenTried)
{
    while (true)
    {
        const std::shared_ptr<Question> registration = signIn();
        while (!registration->IsOver)
            co_await NextFrame();
        RegisterTwitchUsernameResponse response;
        _isConnected = read(*registration, response) && response.success;
        std::exchange(whenTried, {})(_isConnected);
        if (_isConnected)
            _onOpened();
        while (_isConnected)
        {
            Node from = Node::MakeRecord();
            from.Add("last", Node::Of(_last));
            const std::shared_ptr<Question> question = ask("Read", from);
            while (!question->IsOver)
                co_await NextFrame();
            ExtensionChanges news{.last = _last};
            _isConnected = read(*question, news);
            _last = news.last;
            for (size_t i = 0; i < news.changes.size(); ++i)
            {
                if (i % MostChangesInFrame == MostChangesInFrame - 1)
                    co_await NextFrame();
                _onChange(news.changes[i]);
            }
            co_await RealSeconds(SecondsBetweenWrites); // even if the server always answers at once
        }
        co_await RealSeconds(SecondsBeforeRetry);
    }
}

Routine ExtensionLink::speak()
{
    while (true)
    {
        co_await RealSeconds(SecondsBetweenWrites);
        if (!_isConnected)
            continue;
        std::vector<EventResponse> changes = takeUnsaid();
        if (changes.empty())
            continue;
        std::shared_ptr<Question> question = write(changes);
        while (!question->IsOver)
            co_await NextFrame();
        if (question->IsGood)
            continue;
        // Changes that the backend refuses must not hold up all later ones. But while it is away, none may be lost. So
        // the second and last attempt waits until the backend responds. A pending Read does not show that it does.
        _failed = std::move(changes);
        do
        {
            co_await RealSeconds(SecondsBetweenAttempts);
            question = signIn();
            while (!question->IsOver)
                co_await NextFrame();
        } while (!question->IsGood);
        question = write(std::exchange(_failed, {}));
        while (!question->IsOver)
            co_await NextFrame();
    }
}

std::vector<EventResponse> ExtensionLink::takeUnsaid()
{
    std::vector<EventResponse> changes = std::exchange(_failed, {});
    std::ranges::move(std::exchange(_told, {}), std::back_inserter(changes));
    for (auto& [path, value] : std::exchange(_values, {}))
        changes.push_back({path, std::move(value)});
    return changes;
}

void ExtensionLink::Set(const std::string& path, Node value)
{
    if (_isOpen)
        _values[path] = std::move(value);
}

void ExtensionLink::Tell(const std::string& path, Node value)
{
    if (_isOpen && _told.size() < mostTold)
        _told.push_back({path, std::move(value)});
}

} // namespace tarnwick
