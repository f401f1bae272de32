#pragma once
#include "engine/world/Callback.h"
#include "engine/world/Routine.h"
#include "twitch/ExtensionRecords.h"
#include <map>

namespace tarnwick
{

/// Exchanges changes between the game and the extension's backend. It uses HTTP requests that never delay a frame;
/// docs/streaming.md describes them. Once opened, it reconnects on its own after every interruption.
class ExtensionLink
{
public:
    static constexpr double SecondsBetweenWrites = 0.25, SecondsBetweenAttempts = 1, SecondsBeforeRetry = 5;
    /// If many changes arrive at once, this many are processed per frame.
    static constexpr size_t MostChangesInFrame = 20;

    /// `onOpened` is called each time the connection is established, `onChange` for everything that viewers do. Both
    /// end with the owner.
    ExtensionLink(Component& owner, Callback<> onOpened, Callback<const EventResponse&> onChange)
        : _owner(owner), _onOpened(std::move(onOpened)), _onChange(std::move(onChange))
    {
    }

    /// Connects for that streamer. Calls back once, with the result of the first attempt.
    void Open(const std::string& address, const std::string& twitchUsername, Callback<bool> whenTried);
    /// Sends everything that is still pending.
    void Close();
    /// Also true while the connection is interrupted.
    bool IsOpen() const { return _isOpen; }
    /// For whom the link was opened last. Empty before that.
    const std::string& Streamer() const { return _streamer; }

    // These are sent as soon as possible, and once more if that fails. They do nothing while the link is not open.
    /// Only the latest value of each path is sent.
    void Set(const std::string& path, Node value);
    /// Every call is sent, unless very many are waiting already.
    void Tell(const std::string& path, Node value);

private:
    struct Question
    {
        bool IsOver = false, IsGood = false;
        std::string Answer;
    };
    std::shared_ptr<Question> ask(std::string_view operation, const Node& fields, bool isLast = false) const;
    std::shared_ptr<Question> signIn() const;
    std::shared_ptr<Question> write(std::vector<EventResponse> changes, bool isLast = false) const;
    template <class T>
    static bool read(const Question& question, T& into);
    Routine listen(Callback<bool> whenTried);
    Routine speak();
    /// Returns everything that is still pending. If there are several values for a path, the latest one is last.
    std::vector<EventResponse> takeUnsaid();

    Component& _owner;
    const Callback<> _onOpened;
    const Callback<const EventResponse&> _onChange;
    std::string _address, _ticket, _streamer;
    /// Position after the last change received, so that nothing that viewers have paid for is done twice.
    std::string _last;
    bool _isOpen = false, _isConnected = false;
    Running _listening, _speaking;
    std::map<std::string, Node> _values;
    std::vector<EventResponse> _told;
    /// These have failed once and are about to be sent again.
    std::vector<EventResponse> _failed;
};

} // namespace tarnwick
