/*
 * Turns an HTTP request or a frame into the same kind of Call, so that the pages can read both
 * alike. Values are decoded into maps, while the signed text keeps the bytes as they arrived,
 * because a signature fits only those. Missing or malformed values raise no error here: they read
 * as empty texts or as the default that the caller names.
 */
#include "base/Call.h"

#include "base/Json.h"
#include "base/Secrets.h"
#include "base/Site.h"

#include <charconv>

namespace {

constexpr std::size_t SignatureSize = 32;

// These values are kept in many places, and any stranger can send them, so they are limited to 100 bytes.
constexpr std::size_t LongestName = 100;
constexpr const char* Names[]{"a", "devid", "devtype", "netID", "seskey", "sid", "st", "ts", "uid", "v"};

int HexDigit(char digit) {
    if (digit >= '0' && digit <= '9') return digit - '0';
    if (digit >= 'a' && digit <= 'f') return digit - 'a' + 10;
    if (digit >= 'A' && digit <= 'F') return digit - 'A' + 10;
    return -1;
}

// Undoes the encoding of URLs: "%41" becomes 4 * 16 + 1 = 65, an "A". A "%" without two hex digits
// behind it stays as it is.
std::string Decode(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && i + 2 < text.size() && HexDigit(text[i + 1]) >= 0 &&
            HexDigit(text[i + 2]) >= 0) {
            decoded += static_cast<char>(HexDigit(text[i + 1]) * 16 + HexDigit(text[i + 2]));
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

// Expects decoded values. One that is too long is removed, not cut: two long ones could become
// equal by cutting.
void DropEndlessNames(std::map<std::string, std::string>& values) {
    for (const char* key : Names)
        if (const auto name = values.find(key); name != values.end() && name->second.size() > LongestName)
            values.erase(name);
}

// Without `before` the result is empty; without `after` it reaches to the end of the text.
std::string_view Between(std::string_view text, std::string_view before, std::string_view after) {
    const auto start = text.find(before);
    if (start == std::string_view::npos) return {};
    const auto from = start + before.size();
    const auto end = text.find(after, from);
    return text.substr(from, end == std::string_view::npos ? end : end - from);
}

std::map<std::string, std::string> ReadMultipart(std::string_view body, std::string_view type) {
    std::string_view boundary = Between(type, "boundary=", ";");
    if (boundary.starts_with('"')) boundary = Between(boundary, "\"", "\"");
    std::map<std::string, std::string> values;
    // With an empty boundary, any "--" in the body would pass for a mark.
    if (boundary.empty()) return values;
    const std::string mark = "--" + std::string(boundary);
    for (auto start = body.find(mark); start != std::string_view::npos;) {
        start += mark.size();
        const auto end = body.find(mark, start);
        // Each mark ends one part and begins the next. After the closing mark no other follows,
        // which ends the loop; a last part that was cut off is dropped.
        if (end == std::string_view::npos) break;
        const std::string_view part = body.substr(start, end - start);
        const auto blank = part.find("\r\n\r\n");
        if (blank != std::string_view::npos) {
            std::string_view value = part.substr(blank + 4);
            // The line break in front of a mark belongs to the mark, not to the value.
            if (value.ends_with("\r\n")) value.remove_suffix(2);
            // Of several parts with the same name the first one counts; in ReadPairs it is the
            // last.
            values.emplace(Between(part.substr(0, blank), "name=\"", "\""), value);
        }
        start = end;
    }
    return values;
}

}  // namespace

std::map<std::string, std::string> ReadPairs(std::string_view text) {
    std::map<std::string, std::string> values;
    while (!text.empty()) {
        const auto end = text.find('&');
        const std::string_view pair = text.substr(0, end);
        text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
        const auto mark = pair.find('=');
        // Splits before decoding, so that "%3D" in a key or "%26" in a value is no separator. A
        // pair without "=" is skipped.
        if (mark != std::string_view::npos)
            values[Decode(pair.substr(0, mark))] = Decode(pair.substr(mark + 1));
    }
    return values;
}

Call Call::FromHttp(const HttpRequest& request) {
    Call call;
    call.Peer = request.Peer;
    const auto slash = request.Path.rfind('/') + 1;
    // For "/x/play.php" this takes 7 - 3 = 4 letters from position 3: "play".
    call.Page = request.Path.substr(slash, request.Path.rfind(".php") - slash);
    call.Values = ReadPairs(request.Query);
    DropEndlessNames(call.Values);
    const auto mark = request.Query.rfind("&h=");
    if (mark != std::string::npos) {
        call.SignedText = request.Query.substr(0, mark);
        call.Signature = request.Query.substr(mark + 3);
    }
    if (request.ContentType.starts_with("multipart/form-data"))
        call.Form = ReadMultipart(request.Body, request.ContentType);
    else
        call.Form = ReadPairs(request.Body);
    return call;
}

Call Call::FromFrame(const std::string& frame, const std::string& peer) {
    Call call;
    call.Peer = peer;
    const auto start = frame.find('{');
    // Only a prefix of exactly this size is a signature. With any other the frame is still read,
    // but counts as unsigned.
    if (start == SignatureSize) call.Signature = frame.substr(0, SignatureSize);
    if (start != std::string::npos) call.SignedText = frame.substr(start);
    const Json values = Json::Parse(call.SignedText);
    // Numbers and flags become their printed text; nested objects, lists and nulls become empty
    // texts.
    for (const auto& [key, value] : values.AsMembers()) call.Values[key] = value.Text();
    DropEndlessNames(call.Values);
    call.Page = call.Text("handler");
    return call;
}

std::string Call::Text(const std::string& key) const {
    const auto found = Values.find(key);
    return found == Values.end() ? std::string() : found->second;
}

std::string Call::FormText(const std::string& key) const {
    const auto found = Form.find(key);
    return found == Form.end() ? std::string() : found->second;
}

int Call::Int(const std::string& key, int otherwise) const {
    const std::string text = Text(key);
    int number = 0;
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number that fits an int: "12" gives 12, but "12a", "+5" and an
    // empty text give `otherwise`.
    return error == std::errc() && stop == text.data() + text.size() ? number : otherwise;
}

bool Call::IsSignedWith(const std::string& key) const {
    // An empty key never fits: anyone could compute the hash of the text alone.
    return !key.empty() && IsSameSecret(Signature, Md5(SignedText + key));
}
