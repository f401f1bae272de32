#pragma once
#include "engine/base/Secret.h"
#include <optional>

namespace tarnwick
{

/// What an installation shows a backend in place of its secret, which never travels: the challenge that it was given,
/// signed with a key of its own. It opens its account once. All parts are hexadecimal digits.
struct LoginTicket
{
    std::string Challenge, Key, Signature;
    /// For an account from before there were keys: the first digits of the hash by which the backend knows it, and a
    /// proof that we know the others. From then on it is known by the key.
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
    /// None where it is no such ticket.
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
