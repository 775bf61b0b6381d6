/*
 * Spoils chosen replies on purpose: Take picks the rule for a request, IsCarriedOut tells whether
 * the request still takes effect, and Spoil applies the rule to the reply.
 */
#include "frame/Faults.h"

#include "net/Site.h"

void Faults::Add(const Json& rule) { _rules.push_back(rule); }

// The first rule that fits wins, in the order of adding; one without "page" or "a" fits any. With
// "times" 3 it serves three requests and is then erased, hence the copy.
Json Faults::Take(const std::string& page, const std::string& action) {
    for (auto rule = _rules.begin(); rule != _rules.end(); ++rule) {
        const Json& wanted = *rule;
        if (wanted.Has("page") && wanted["page"].Text() != page) continue;
        if (wanted.Has("a") && wanted["a"].Text() != action) continue;
        const Json taken = *rule;
        const auto left = taken["times"].Int(1) - 1;
        if (left > 0)
            (*rule)["times"] = left;
        else
            _rules.erase(rule);
        return taken;
    }
    return {};
}

// A null rule means no fault. With "carriedOut" 1, even a request whose reply is dropped takes
// effect.
bool Faults::IsCarriedOut(const Json& rule) {
    const std::string kind = rule["do"].Text();
    return rule.IsNull() || kind == "late" || kind == "add" || rule["carriedOut"].Int() == 1;
}

HttpReply Faults::Spoil(const Json& rule, Json reply) {
    const std::string kind = rule["do"].Text();
    HttpReply answer;
    if (kind == "late") answer.Delay = rule["seconds"].Real();
    if (kind == "drop") answer.IsDropped = true;
    if (kind == "refuse") {
        answer.IsDropped = true;
        answer.RefuseSeconds = rule["seconds"].Real();
    }
    if (kind == "status") answer.Status = int(rule["status"].Int(500));
    if (kind == "add") reply.Merge(rule["values"]);
    if (kind == "error") {
        reply["error"] = rule["code"].Text();
        reply["errortext"] = rule["text"].Text();
        if (rule["show"].Int() == 1) reply["errorShow"] = 1;
    }
    answer.Body = kind == "garbage" || kind == "status" ? "the server has tripped" : reply.Print();
    return answer;
}
