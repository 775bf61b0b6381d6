#pragma once
#include "engine/core/Upward.h"

// Shows the documents that a player agrees to.
class Documents : public engine::Upward<Documents> {
  public:
    virtual ~Documents() = default;
    virtual void Show_TermsOfService() {}
    virtual void Show_PrivacyPolicy() {}
};
