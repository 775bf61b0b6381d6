#pragma once
#include <memory>

struct Call;
class Json;
class Socket;

// Filters for a plain server (--plain): remove all keys from requests and replies that only this server
// knows. Each of these additions has its line in localserver/Additions.md.
namespace Plain {

void Understand(Call& call);
Json Say(const Call& call, const Json& reply);
std::shared_ptr<Socket> ChatBehind(std::shared_ptr<Socket> socket);

}  // namespace Plain
