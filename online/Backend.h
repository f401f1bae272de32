#pragma once
#include "engine/describe/Record.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Why the backend has not done what it was asked for, by the numbers that players are told.
enum class BackendError
{
    None = 0,
    /// One that has no number here; BackendAnswer::ErrorName says which.
    Unknown = 1,
    /// It did not answer, or not in its language; or there is none.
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
    /// The fields of the result; an empty record when it failed.
    Node Result = Node::MakeRecord();
    BackendError Error = BackendError::None;
    /// As the backend calls it: "AccountBanned".
    std::string ErrorName, ErrorMessage;
    std::vector<std::pair<std::string, std::vector<std::string>>> ErrorDetails;

    bool HasFailed() const { return Error != BackendError::None; }
    /// "AccountBanned: The account is banned".
    std::string ErrorText() const { return ErrorName + ": " + ErrorMessage; }
    /// The result as a described record. Throws DataError where it does not fit; who lets that go is left with a
    /// warning.
    template <class T>
    T Read() const
    {
        T record{};
        Reader reader(App::Current().Types);
        ValueOps<T>::Read(reader, Result, record);
        return record;
    }
    /// The text of a field of the result, or of a record in it; none where it is missing or no text.
    std::optional<std::string> Text(std::initializer_list<std::string_view> path) const;
};

/// Speaks to the game's backend: accounts, player data and matchmaking. Where that lives is a setting; without one no
/// request leaves the machine, and every call fails.
class Backend
{
public:
    using WhenDone = Callback<const BackendAnswer&>;

    /// "https://host:port"; empty for none. What the command line says ("--backend") is kept for the next start, until
    /// it says "none".
    static std::string Address();
    /// How the player is called there: what the command line says ("--name"), which is kept too, or a name made up
    /// once.
    static std::string PlayerName();
    /// It knows who we are. That outlives the scene.
    static bool IsLoggedIn();
    /// What goes with every call from now on. A login does it by itself; a server has one of its settings.
    static void SetTicket(std::string ticket);

    /// The answer comes later, always, and never inside this call; in pause too.
    static void Call(std::string_view operation, Node fields, WhenDone whenDone = {}, bool isAwaitedAtEnd = false);
    template <class T>
    requires(!std::is_same_v<T, Node>) static void Call(std::string_view operation, const T& fields,
                                                        WhenDone whenDone = {}, bool isAwaitedAtEnd = false)
    {
        Writer writer(App::Current().Types, false);
        Call(operation, ValueOps<T>::Write(writer, fields), std::move(whenDone), isAwaitedAtEnd);
    }
    /// Fields of a request: `Backend::Fields({{"PlayFabId", Node::Of(id)}, {"Keys", Backend::Texts({"BlockList"})}})`.
    static Node Fields(std::initializer_list<Node::Member> members);
    static Node Texts(const std::vector<std::string>& texts);

    static constexpr size_t LargestAnswer = 1 << 20;
    static constexpr long SecondsToWait = 15;
    static constexpr size_t MostLettersInName = 24;
};

} // namespace tarnwick
