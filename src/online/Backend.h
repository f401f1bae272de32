#pragma once
#include "engine/describe/Record.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// The reason why a request to the backend failed. Players see these numbers.
enum class BackendError
{
    None = 0,
    /// An error without a number here. BackendAnswer::ErrorName contains its name.
    Unknown = 1,
    /// There is no backend, it did not respond, or its response was invalid.
    ConnectionError = 2,
    AccountBanned = 1002,
    ServiceUnavailable = 1123
};
template <>
struct EnumRange<BackendError>
{
    static constexpr int Lowest = 0, Highest = 1123;
};

struct BackendAnswer
{
    /// The fields of the result. An empty record if the request failed.
    Node Result = Node::MakeRecord();
    BackendError Error = BackendError::None;
    /// The backend's name for the error: "AccountBanned".
    std::string ErrorName, ErrorMessage;
    std::vector<std::pair<std::string, std::vector<std::string>>> ErrorDetails;

    bool HasFailed() const { return Error != BackendError::None; }
    /// For example "AccountBanned: The account is banned".
    std::string ErrorText() const { return ErrorName + ": " + ErrorMessage; }
    /// Returns the result as a described record. Throws DataError if it does not fit. A callback need not catch that:
    /// it becomes a warning in the log.
    template <class T>
    T Read() const
    {
        T record{};
        Reader reader(App::Current().Types);
        ValueOps<T>::Read(reader, Result, record);
        return record;
    }
    /// Returns the text of a field of the result, or of a record inside it. Null if the field is missing or not a text.
    std::optional<std::string> Text(std::initializer_list<std::string_view> path) const;
};

/// Sends requests to the game's backend, which manages accounts, player data and matchmaking. Its address is a setting.
/// Without an address, no request leaves the machine and every call fails.
class Backend
{
public:
    using WhenDone = Callback<const BackendAnswer&>;

    /// "https://host:port", or empty if there is no backend. An address from the command line ("--backend") is kept for
    /// the next start; "none" removes it.
    static std::string Address();
    /// The name that other players see. It comes from the command line ("--name") and is kept as well. Otherwise the
    /// game makes one up, once.
    static std::string PlayerName();
    /// True after a login, also in later scenes.
    static bool IsLoggedIn();
    /// Sets the ticket that is sent with every call from now on. A login sets it automatically; a game server has one
    /// in its settings.
    static void SetTicket(std::string ticket);

    /// Calls `whenDone` exactly once, in a later frame, also in pause. If `isAwaitedAtEnd` is true, the program waits
    /// for the request for a moment when it ends.
    static void Call(std::string_view operation, Node fields, WhenDone whenDone = {}, bool isAwaitedAtEnd = false);
    template <class T>
    requires(!std::is_same_v<T, Node>) static void Call(std::string_view operation, const T& fields,
                                                        WhenDone whenDone = {}, bool isAwaitedAtEnd = false)
    {
        Writer writer(App::Current().Types, false);
        Call(operation, ValueOps<T>::Write(writer, fields), std::move(whenDone), isAwaitedAtEnd);
    }
    /// Builds the fields of a request:
    /// `Backend::Fields({{"PlayFabId", Node::Of(id)}, {"Keys", Backend::Texts({"BlockList"})}})`.
    static Node Fields(std::initializer_list<Node::Member> members);
    static Node Texts(const std::vector<std::string>& texts);

    static constexpr size_t LargestAnswer = 1 << 20;
    static constexpr long SecondsToWait = 15;
    static constexpr size_t MostLettersInName = 24;
};

} // namespace tarnwick
