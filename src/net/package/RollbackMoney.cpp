/*
 * Stores an amount together with the money edition in which it was set, so that it reads as 0 once
 * the edition has moved on.
 */
#include "net/package/RollbackMoney.h"

#include "net/package/NetRollback.h"

#include <utility>

RollbackMoney& RollbackMoney::operator=(int32_t amount) {
    _amount = amount;
    _edition = NetRollback::Instance().MoneyEdition();
    return *this;
}

RollbackMoney::operator int32_t() const {
    return _edition == NetRollback::Instance().MoneyEdition() ? _amount : 0;
}

int32_t RollbackMoney::Undone() const {
    return _edition == NetRollback::Instance().MoneyEdition() ? 0 : _amount;
}

int32_t RollbackMoney::Revive() {
    const uint32_t edition = NetRollback::Instance().MoneyEdition();
    // Stamps the amount with the current edition while comparing the old one, so a second call in
    // the same edition returns 0.
    return std::exchange(_edition, edition) == edition ? 0 : _amount;
}
