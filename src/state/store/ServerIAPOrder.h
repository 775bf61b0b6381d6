#pragma once
#include "engine/data/EnumNames.h"
#include "engine/data/OrderedMap.h"
#include "foundation/records/JSONSerializable.h"

#include <functional>

// The server's order for one purchase.
class ServerIAPOrder : public IJSONSerializable {
  public:
    enum class OrderState { Requested, Rejected, Validated, Active, Closed };

    // An unknown state is a fault: such an order must not be paid.
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    std::string OrderID{};
    int32_t ProductID = 0;
    std::string VendorID{};  // the product's id in the platform's store
    std::string Payload{};   // goes to the platform with the purchase
    OrderState State = OrderState::Requested;
    uint64_t Purchase = 0;                                   // the running purchase's number; 0: none
    engine::OrderedMap<std::string, std::string> Options{};  // sent with the request, such as "gameid"
    std::function<void()> Bought{};                          // called when the goods have come; may be empty
};
ENUM_NAMES(ServerIAPOrder::OrderState, Requested, Rejected, Validated, Active, Closed)
