#pragma once
#include <memory>

struct Call;
class Json;
class Socket;

// The door of a plain server (--plain): it says and understands what each server of the game does, and
// nothing of what only this one knows. Each of those additions has its line in localserver/Additions.md.
namespace Plain {

void Understand(Call& call);
Json Say(const Call& call, const Json& reply);
std::shared_ptr<Socket> ChatBehind(std::shared_ptr<Socket> socket);

}  // namespace Plain
