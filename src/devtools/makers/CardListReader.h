#pragma once
#include "foundation/records/JSONSerializable.h"

#include <memory>
#include <optional>
#include <string>

class ServerCard;

// The server's card list for developers, and the file names of the card faces.
namespace CardListReader {

// All cards, then crates, then each hero with the hero's skills. None if the reply is no card list.
std::optional<RecordList<ServerCard>> Read(const std::string& reply);
std::shared_ptr<ServerCard> ReadOne(const std::string& reply);  // none if the reply is no card

std::shared_ptr<ServerCard> Upgraded(const ServerCard& card);
std::string FaceFile(const ServerCard& card);
std::string CopyFile(const ServerCard& card);  // "12U.png" for the upgraded card 12

}  // namespace CardListReader
