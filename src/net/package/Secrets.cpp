#include "net/package/Secrets.h"

#include "engine/data/Pattern.h"

#define SECRET_KEYS "(?:password|newpassword|skey|lServiceKey|token|token2|salt|sig|seskey)"

std::string MaskSecrets(std::string_view text) {
    // In a query; in JSON; in JSON that is a text of other JSON. A value may be cut off.
    static const engine::Pattern query("(^|[^A-Za-z0-9_])(" SECRET_KEYS "=)[^&\\s\"<>]*");
    static const engine::Pattern json("(\"" SECRET_KEYS
                                      "\"\\s*:\\s*)(?:\"(?:[^\"\\\\]|\\\\.)*(?:\"|$)|[^\\s,}\\]\"]+)");
    static const engine::Pattern inner(
        "(\\\\\"" SECRET_KEYS
        "\\\\\"\\s*:\\s*)(?:\\\\\"(?:[^\"\\\\]|\\\\[^\"])*(?:\\\\\"|$)|[^\\s,}\\]\"\\\\]+)");
    return inner.Replace(json.Replace(query.Replace(text, "$1$2***"), "$1\"***\""), "$1\\\"***\\\"");
}
