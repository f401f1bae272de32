#pragma once
#include "engine/world/Callback.h"
#include "engine/world/Routine.h"
#include "twitch/ExtensionRecords.h"
#include <map>

namespace tarnwick
{

/// Carries changes between the game and the extension's backend, by questions over HTTP that no frame waits for;
/// docs/streaming.md tells which. Once opened it comes back by itself after every interruption.
class ExtensionLink
{
public:
    static constexpr double SecondsBetweenWrites = 0.25, SecondsBeforeRetry = 5;
    /// What arrives at once is taken in turn: so many a frame.
    static constexpr size_t MostChangesInFrame = 20;

    /// The first callback is told that the way is open, each time; the second what viewers do. Both end with the owner.
    ExtensionLink(Component& owner, Callback<> onOpened, Callback<const EventResponse&> onChange)
        : _owner(owner), _onOpened(std::move(onOpened)), _onChange(std::move(onChange))
    {
    }

    /// For that streamer. Calls back once, whether the first attempt has succeeded or not.
    void Open(const std::string& address, const std::string& twitchUsername, Callback<bool> whenTried);
    /// What is still to be said goes out.
    void Close();
    /// Also while it is interrupted.
    bool IsOpen() const { return _isOpen; }

    // Said as soon as possible; nothing while it is not open.
    /// The latest value of a path counts.
    void Set(const std::string& path, Node value);
    /// Each of these counts; what cannot be said now is lost.
    void Tell(const std::string& path, Node value);

private:
    struct Question
    {
        bool IsOver = false, IsGood = false;
        Node Answer;
    };
    std::shared_ptr<Question> ask(std::string_view operation, const Node& fields, bool isLast = false) const;
    template <class T>
    static bool read(const Question& question, T& into);
    Routine listen(Callback<bool> whenTried);
    Routine speak();
    bool hasUnsaid() const { return !_values.empty() || !_told.empty(); }

    Component& _owner;
    const Callback<> _onOpened;
    const Callback<const EventResponse&> _onChange;
    std::string _address, _ticket, _streamer;
    /// What was heard last, so that nothing that viewers have paid for is done twice.
    std::string _last;
    bool _isOpen = false, _isConnected = false;
    Running _listening, _speaking;
    std::map<std::string, Node> _values;
    std::vector<EventResponse> _told;
};

} // namespace tarnwick
