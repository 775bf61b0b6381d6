#pragma once
#include "net/boxes/NetBoxes.h"
#include "net/package/VanePackage.h"

#include <string_view>

// What becomes of orders whose answer was lost.
namespace LostOrders {

// The server's word that it has not carried an order out, and never will.
constexpr std::string_view Never = "0";
// The same of an order that it could have forgotten by now, and has not.
constexpr std::string_view SurelyNever = "never";
// The server has been started since, and can't know.
constexpr std::string_view Unknown = "unknown";
inline bool WasNeverDone(const VanePackage& order) { return order.Error && order.ResponseString == Never; }

// The player waits until it is known.
inline void TellPlayer() { NetBoxes::Instance().ShowConnectionError("Connection lost. One moment..."); }

}  // namespace LostOrders
