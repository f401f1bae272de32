#pragma once
#include "engine/world/Callback.h"
#include "engine/world/System.h"
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

/// Keeps passwords and tokens where the player's desktop keeps them, under its protection; where there is no such
/// place, nothing is kept. The desktop may ask the player first, so a thread of its own waits for that.
///
/// It is closed until the program opens it under its name; tests leave it so, and nothing is kept.
class Keyring : public System
{
public:
    static constexpr double SecondsToWaitAtEnd = 1;

    Keyring();
    ~Keyring() override;

    /// Does nothing where there is no such place.
    void Open(const std::string& program);
    /// In place of what was there. An empty text forgets it.
    void Keep(const std::string& name, const std::string& secret);
    /// Exactly one call follows, never inside this one; with an empty text where nothing is kept.
    void Read(const std::string& name, Callback<const std::string&> whenRead);

    void OnAnswers() override;

private:
    class Keeper;
    std::unique_ptr<Keeper> _keeper;
    std::vector<Callback<const std::string&>> _unkept;
};

} // namespace tarnwick
