#pragma once
#include <string>

namespace tarnwick
{

class MultiplayerPlayerInfoState;

/// Texts for players who are waiting for a match, in their language.
namespace WaitingWords
{
/// Returns the filtered and shortened name; empty until it has been filtered.
std::string NameOf(MultiplayerPlayerInfoState& player);
/// Returns the names of the other players, as in "Ada, Bob"; empty if there are none.
std::string NamesOfOthers();
/// Says how many players are there, and how many can be.
std::string PlayerCount();
/// Says that the host is still choosing the settings. For all players except the host.
std::string HostChoosesRules();
/// For a room where players practise until there are enough of them. Says how many are there, and who can start without
/// more.
std::string WaitingRoom();
} // namespace WaitingWords

} // namespace tarnwick
