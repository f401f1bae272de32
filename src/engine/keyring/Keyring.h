#pragma once
#include "engine/world/Callback.h"
#include "engine/world/System.h"
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

/// Stores passwords and tokens in the keyring of the player's desktop, under its protection. If there is no keyring,
/// nothing is stored. The desktop may ask the player first, so a separate thread waits for it.
///
/// The keyring is closed until the program opens it under its own name. Tests leave it closed and store nothing.
class Keyring : public System
{
public:
    static constexpr double SecondsToWaitAtEnd = 1;

    Keyring();
    ~Keyring() override;

    /// Does nothing if there is no keyring.
    void Open(const std::string& program);
    /// Stores a secret and replaces the old one. An empty text deletes it.
    void Keep(const std::string& name, const std::string& secret);
    /// Calls `whenRead` exactly once, but never inside this call. The text is empty if nothing is stored.
    void Read(const std::string& name, Callback<const std::string&> whenRead);

    void OnAnswers() override;

private:
    class Keeper;
    std::unique_ptr<Keeper> _keeper;
    std::vector<Callback<const std::string&>> _unkept;
};

} // namespace tarnwick
