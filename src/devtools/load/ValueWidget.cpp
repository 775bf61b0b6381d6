#include "devtools/load/ValueWidget.h"

#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"

AUTHORED(ValueWidget, Component);

void ValueWidget::SetValue(int32_t value) {
    _value = value;
    Host().Get<engine::Label>()->SetText(Util::ToGUI(value));
}
