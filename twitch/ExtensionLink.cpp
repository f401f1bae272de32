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
constexpr std::ptrdiff_t mostTold = 1000;

Node changesOf(const std::map<std::string, Node>& values, std::vector<EventResponse> told)
{
    ExtensionChanges all{.changes = std::move(told)};
    for (const auto& [path, value] : values)
        all.changes.push_back({path, value});
    Writer writer(App::Current().Types, false);
    return ValueOps<ExtensionChanges>::Write(writer, all);
}
} // namespace

std::shared_ptr<ExtensionLink::Question> ExtensionLink::ask(std::string_view operation, const Node& fields,
                                                            bool isLast) const
{
    const auto question = std::make_shared<Question>();
    const auto onAnswer = [question](const WebAnswer& said)
    {
        question->IsOver = true;
        if (!said.Error.empty() || said.Status != 200)
            return;
        try
        {
            if (!said.Body.empty())
                question->Answer = ParseJson(said.Body, "the extension's answer", answerLimits);
            question->IsGood = true;
        }
        catch (const DataError& error)
        {
            TheLog().Warning(error.what());
        }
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

template <class T>
bool ExtensionLink::read(const Question& question, T& into)
{
    if (!question.IsGood)
        return false;
    try
    {
        Reader reader(App::Current().Types, "the extension's answer");
        ValueOps<T>::Read(reader, question.Answer, into);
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
    if (std::exchange(_isConnected, false) && hasUnsaid())
        ask("Write", changesOf(_values, _told), true);
    _values.clear();
    _told.clear();
}

Routine ExtensionLink::listen(Callback<bool> whenTried)
{
    while (true)
    {
        Node streamer = Node::MakeRecord();
        streamer.Add("twitchUsername", Node::Of(_streamer));
        const std::shared_ptr<Question> registration = ask("Register", streamer);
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
        if (!_isConnected || !hasUnsaid())
            continue;
        std::map<std::string, Node> values = std::exchange(_values, {});
        std::vector<EventResponse> told = std::exchange(_told, {});
        const std::shared_ptr<Question> question = ask("Write", changesOf(values, told));
        while (!question->IsOver)
            co_await NextFrame();
        if (question->IsGood)
            continue;
        _values.merge(values); // keeps newer values
        told.insert(told.end(), _told.begin(),
                    _told.begin() + std::min(std::ssize(_told), mostTold - std::ssize(told)));
        _told = std::move(told);
    }
}

void ExtensionLink::Set(const std::string& path, Node value)
{
    if (_isOpen)
        _values[path] = std::move(value);
}

void ExtensionLink::Tell(const std::string& path, Node value)
{
    if (_isOpen && std::ssize(_told) < mostTold)
        _told.push_back({path, std::move(value)});
}

} // namespace tarnwick
