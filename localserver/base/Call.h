#pragma once
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

struct HttpRequest;

// One request as the pages see it, whether it came over HTTP or in a frame.
struct Call {
    std::string Page{};                           // "play", "register" ...
    std::map<std::string, std::string> Values{};  // by key; ids above 100 bytes count as missing
    std::map<std::string, std::string> Form{};    // values from the request's body
    std::string SignedText{};                     // the exact text that the signature covers
    std::string Signature{};
    std::string Peer{};  // the network address of the sender

    // From a request for "/<page>.php".
    static Call FromHttp(const HttpRequest& request);
    // From a frame "<signature>{json}" or "{json}".
    static Call FromFrame(const std::string& frame, const std::string& peer = {});

    bool Has(const std::string& key) const { return Values.contains(key); }
    std::string Text(const std::string& key) const;
    std::string FormText(const std::string& key) const;
    int Int(const std::string& key, int otherwise = 0) const;
    bool IsSignedWith(const std::string& key) const;
};

// Ends a request: the client gets the code and the text, and nothing that the request has begun is kept.
class Refusal : public std::runtime_error {
  public:
    enum class Shown { No, Yes };
    // A shown text appears to the player as it stands, so it is written for the player.
    Refusal(std::string code, const std::string& text, Shown shown = Shown::Yes)
        : std::runtime_error(text), Code(std::move(code)), IsShown(shown == Shown::Yes) {}

    std::string Code;
    bool IsShown;
};

// Pairs of key and value as in a query; "+" is a blank.
std::map<std::string, std::string> ReadPairs(std::string_view text);
