/*
 * Swaps the platform's purchase and rewarded-video services for test doubles while a Platform
 * object lives, and writes store products as JSON text. The constructor installs both doubles and
 * the destructor removes both, so a test keeps the object until it is done with them. AddStore
 * needs no such object: it hands the hub a store on an object of its own.
 */
#pragma once
#include "engine/device/Purchases.h"
#include "engine/device/ScriptedVideo.h"
#include "state/store/ServerStore.h"
#include "support/Hub.h"

#include <memory>
#include <string>
#include <utility>

// A platform whose store has prices but completes no purchase, and whose videos end as the test says.
struct Platform {
    struct Sales : engine::PurchaseService {
        void Initialise(std::vector<Product>) override {}
        bool IsReady() const override { return true; }
        void Add(std::vector<Product>) override {}
        Price PriceOf(const std::string&) const override { return {true, "1,99 EUR", 1.99, "EUR"}; }
        uint64_t Buy(const std::string&, const std::string&) override { return 1; }
        void Confirm(const Purchase&) override {}
        void Restore() override {}
    };
    Platform() {
        engine::PurchaseService::Use(std::make_unique<Sales>());
        VideosEnd(engine::RewardedVideoService::Outcome::Finished);
    }
    ~Platform() {
        engine::PurchaseService::Use(nullptr);
        engine::RewardedVideoService::Use(nullptr);
    }
    static void VideosEnd(engine::RewardedVideoService::Outcome outcome) {
        engine::RewardedVideoService::Use(std::make_unique<engine::ScriptedVideo>(outcome));
    }
    // The player's store, which has nothing to sell yet.
    static ServerStore& AddStore(Quillvane::GameManager& hub) {
        engine::Object& object = engine::Object::Create("Store");
        // Inactive until both components exist and the hub knows the store, so that activation
        // comes last.
        object.SetActive(false);
        object.Add<Purchaser>();
        hub.ServerStore = &object.Add<ServerStore>();
        object.SetActive(true);
        return *hub.ServerStore;
    }
    // The text in more is pasted after a comma, so it must hold at least one JSON member. Gems(3,
    // 50) gives product 3 with 50 twice: as gems and inside is.
    static std::string Product(int id, const std::string& more) {
        return fmt::format(R"({{"ID":{0},"name":"Product {0}","cb":1,"idGP":"p{0}",{1}}})", id, more);
    }
    static std::string Gems(int id, int gems) {
        return Product(id, fmt::format(R"("t":"gems","gems":{0},"is":{{"gems":{0}}})", gems));
    }
};
