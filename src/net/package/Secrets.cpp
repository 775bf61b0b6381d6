#include "net/package/Secrets.h"

#include "engine/data/Pattern.h"

#define SECRET_KEYS "(?:password|newpassword|skey|lServiceKey|token|token2|salt|sig|sid|seskey|devid|netID)"

std::string MaskSecrets(std::string_view text) {
    using engine::Pattern;
    struct Rule {
        Pattern Secret;
        const char* Masked;
    };
    // Values may be cut off at the text's end. No pattern backtracks, since a reply can be of any length.
    static const Rule rules[] = {
        // Secrets in a query. Its "h" is a signature, with which a stranger could send the request again as
        // the player. Elsewhere "h" is no secret.
        {Pattern("((?<![A-Za-z0-9_])" SECRET_KEYS R"(=|(?<![^?&])h=)[^&\s"<>]*+)", Pattern::Of::Bytes),
         "$1***"},
        // Secrets in JSON.
        {Pattern("(\"" SECRET_KEYS R"("\s*+:\s*+)(?:"[^"\\]*+(?:\\.[^"\\]*+)*+"?|[^\s,}\]"]++))",
                 Pattern::Of::Bytes),
         "$1\"***\""},
        // Secrets in JSON that is a text within other JSON.
        {Pattern(R"((\\")" SECRET_KEYS R"(\\"\s*+:\s*+)(?:\\"(?:[^"\\]++|\\\\(?:\\.)?+|\\[^"\\])*+(?:\\")?+)"
                 R"(|[^\s,}\]"\\]++))",
                 Pattern::Of::Bytes),
         "$1\\\"***\\\""}};
    std::string masked(text);
    for (const Rule& rule : rules) {
        auto next = rule.Secret.ReplaceAll(masked, rule.Masked);
        if (!next) return "(a text that can't be searched for secrets)";
        masked = std::move(*next);
    }
    return masked;
}
