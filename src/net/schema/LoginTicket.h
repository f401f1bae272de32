#pragma once
#include "engine/base/Secret.h"
#include <optional>

namespace tarnwick
{

/// Proves an installation's identity to a backend without sending its secret: it contains the backend's challenge,
/// signed with the installation's key. Each ticket is valid for one login. All parts are hexadecimal digits.
struct LoginTicket
{
    std::string Challenge, Key, Signature;
    /// For accounts that are older than these keys, which the backend knows by a hash. OldName is the start of that
    /// hash, and OldProof proves that we know the rest. After that login, the backend knows the account by the key.
    std::string OldName, OldProof;

    static LoginTicket For(const std::string& challenge, const std::string& secret, const std::string& oldSecret)
    {
        LoginTicket ticket{.Challenge = challenge, .Key = Secret::PublicKey(secret)};
        const std::string oldHash = Secret::Hash(oldSecret);
        ticket.OldName = oldHash.substr(0, 16);
        ticket.OldProof = ticket.ProofBy(oldHash);
        ticket.Signature = Secret::Signature(secret, ticket.signedText());
        return ticket;
    }
    /// Returns null if the text is not a ticket.
    static std::optional<LoginTicket> Read(const std::string& text)
    {
        if (text.size() != 336 || text.find_first_not_of("0123456789abcdef") != std::string::npos)
            return {};
        return LoginTicket{text.substr(0, 64), text.substr(64, 64), text.substr(128, 128), text.substr(256, 16),
                           text.substr(272)};
    }
    std::string Text() const { return Challenge + Key + Signature + OldName + OldProof; }

    bool IsSigned() const { return Secret::IsSignedBy(Key, signedText(), Signature); }
    std::string ProofBy(const std::string& oldHash) const { return Secret::Derived(oldHash, Challenge + Key); }

private:
    std::string signedText() const { return "login " + Challenge + OldName + OldProof; }
};

} // namespace tarnwick
