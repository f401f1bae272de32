#pragma once

namespace tarnwick
{

class Session;
class TokenClasses;

/// The game's events, states, commands and templates. Called once, when the App is set up.
void AddSchema(Session& session);
/// The classes of tokens with the ids 1 to 8. Whoever runs the game's sessions calls it in OnSessionBegins.
void RegisterTokens(TokenClasses& tokens);

} // namespace tarnwick
