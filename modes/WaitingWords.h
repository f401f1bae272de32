#pragma once
#include <string>

namespace tarnwick
{

class MultiplayerPlayerInfoState;

/// What the leaders of matches tell players who wait, in their language.
namespace WaitingWords
{
/// As it may be shown, and short; empty until it has been filtered.
std::string NameOf(MultiplayerPlayerInfoState& player);
/// Those who are there beside the local player, as in "Ada, Bob"; empty for nobody.
std::string NamesOfOthers();
/// The match's host is somebody else, and still chooses its rules.
std::string HostChoosesRules();
/// In a room where players practise until there are enough of them: how many are there, and who may begin without more.
std::string WaitingRoom();
} // namespace WaitingWords

} // namespace tarnwick
