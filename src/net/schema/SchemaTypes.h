#pragma once

namespace tarnwick
{

class Session;
class TokenClasses;

/// Adds the game's events, states, commands and templates. Call it once, when the App is set up.
void AddSchema(Session& session);
/// Registers the token classes, with the ids 1 to 8. Call it in OnSessionBegins.
void RegisterTokens(TokenClasses& tokens);

} // namespace tarnwick
