#include "net/Faults.h"

#include "base/Site.h"

void Faults::Add(const Json& rule) { _rules.push_back(rule); }

Json Faults::Take(const std::string& page, const std::string& action, bool isLost) {
    for (auto rule = _rules.begin(); rule != _rules.end(); ++rule) {
        const Json& wanted = *rule;
        if ((wanted["do"].Text() == "lost") != isLost) continue;
        if (wanted.Has("page") && wanted["page"].Text() != page) continue;
        if (wanted.Has("a") && wanted["a"].Text() != action) continue;
        if (const auto passed = wanted["passed"].Int() + 1; passed < wanted["every"].Int(1)) {
            (*rule)["passed"] = passed;
            continue;
        }
        (*rule)["passed"] = 0;
        Json taken = *rule;
        const auto left = taken["times"].Int(1) - 1;
        if (left > 0)
            (*rule)["times"] = left;
        else
            _rules.erase(rule);
        return taken;
    }
    return {};
}

bool Faults::IsCarriedOut(const Json& rule) {
    const std::string kind = rule["do"].Text();
    return rule.IsNull() || kind == "late" || kind == "add" || rule["carriedOut"].Int() == 1;
}

HttpReply Faults::Spoil(const Json& rule, HttpReply reply) {
    const std::string kind = rule["do"].Text();
    if (kind == "late") reply.Late = rule["seconds"].Real();
    if (kind == "drop" || kind == "refuse") reply.IsDropped = true;
    if (kind == "refuse") reply.RefuseSeconds = rule["seconds"].Real();
    if (kind == "cut") reply.IsCutShort = true;
    if (kind == "status") reply.Status = int(rule["status"].Int(500));
    if (kind == "status" || kind == "body") {
        reply.Body = rule.Has("body") ? rule["body"].Text() : "the server has tripped";
        reply.File.clear();
    }
    return reply;
}

HttpReply Faults::Spoil(const Json& rule, Json reply) {
    if (rule["do"].Text() == "add") reply.Merge(rule["values"]);
    if (rule["do"].Text() == "error") {
        reply["error"] = rule["code"].Text();
        reply["errortext"] = rule["text"].Text();
        if (rule["show"].Int() == 1) reply["errorShow"] = 1;
    }
    HttpReply answer;
    answer.Body = reply.Print();
    return Spoil(rule, std::move(answer));
}
