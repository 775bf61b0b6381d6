#pragma once
#include "engine/core/Component.h"

#include <functional>
#include <map>
#include <string>

// Makes the links of the label on its object work. The link "" stands for all words beside the links.
class RichTextLinkHandler : public engine::Component {
  public:
    void SetLinkCallback(const std::string& link, std::function<void()> callback);
    void Clear();
    void Click();  // bound to a tap on the text

  private:
    std::map<std::string, std::function<void()>> _linkCallbacks{};
};
