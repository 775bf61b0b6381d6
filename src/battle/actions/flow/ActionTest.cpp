#include "battle/actions/flow/ActionTest.h"

#include "battle/actions/reading/ActionTable.h"

BATTLE_ACTION("tm", ActionTest);

ActionTest* ActionTest::Create(const std::string& actionName) {
    auto& action = CreateAction<ActionTest>();
    action.Parameters = {{"t", "tm"}, {"testAction", actionName}};
    return &action;
}
