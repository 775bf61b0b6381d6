#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "foundation/records/JSONSerializable.h"
#include "foundation/time/Timer.h"

class VanePackage;

// A record that updates itself: it takes its own section from every reply, and asks for it when its time has
// run out.
class BaseServerTimedComponent : public engine::Component, public IJSONSerializable {
  public:
    engine::Event<> OnJsonUpdateSuccess{}, OnJsonUpdateFail{};
    std::shared_ptr<Timer> MainTimer = std::make_shared<Timer>();
    bool Ready = false;    // the record was read, and no refresh has failed since
    bool Loading = false;  // a refresh is on its way

    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) final;
    void Refresh();

    // Key of the record's section in replies. If it is empty, the hub skips the record.
    virtual std::string JsonIndex() const { return {}; }
    virtual bool DoUpdateFromJSON(const engine::Json&) { return true; }
    virtual void FillRefreshPackage(VanePackage& package) = 0;
    virtual void OnRefreshSuccess(VanePackage&) {}
    virtual void OnRefreshFail(VanePackage&) {}

    void OnFrame() override;
};
