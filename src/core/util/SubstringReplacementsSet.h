#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

struct StringReplacementData
{
    std::string FindSubstring;
    std::string ReplaceWith;

    static void Describe(TypeOf<StringReplacementData>& type);
};

/// Corrects outdated names. Only the first entry that changes a text is applied.
class SubstringReplacementsSet
{
public:
    std::vector<StringReplacementData> Entries;

    static void Describe(TypeOf<SubstringReplacementsSet>& type);

    /// Caches every result, so the entries must not change after the first call.
    const std::string& ReplaceFirstCached(const std::string& stringToFix);

private:
    std::unordered_map<std::string, std::string> _replacementCache;
};

} // namespace tarnwick
