/*
 * Asks the game server for a PNG by name and tries to decode the answer. `OnCreated` makes the
 * component the shared instance; each request takes the server's address from the connector of
 * `VaneNetwork`.
 */
#include "net/images/VaneResources.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/net/Http.h"
#include "engine/render/Texture.h"
#include "net/session/VaneNetwork.h"

AUTHORED(VaneResources, Component, RegisterResourceImage);

engine::Ref<VaneResources> VaneResources::Instance;

void VaneResources::OnCreated() { engine::BecomeInstance(*this); }

void VaneResources::RegisterResourceImage(const std::string& name) {
    const VaneNetwork* network = VaneNetwork::Instance.Get();
    // Without a network or connector there is no address, so the request is silently skipped.
    if (!network || !network->Connector) return;
    const std::string address =
        network->Connector->ServerAddress() + "/data/images/" + engine::EscapePathPart(name) + ".png";
    engine::LogInfo("GET IMAGE: " + address);
    engine::HttpRequest request;
    request.Url = address;
    // 4 << 20 is 4,194,304 bytes, or 4 MiB.
    request.MostBytes = 4 << 20;
    // Holds its own copy of the name and no pointer to this component, so the reply may arrive
    // after both are gone.
    engine::HttpClient::Shared().Send(std::move(request), [name](engine::HttpReply& reply) {
        if (!reply.IsSuccess()) {
            engine::LogInfo(reply.HasReply() ? std::to_string(reply.Status) + " " + reply.Reason
                                             : reply.Error);
            return;
        }
        engine::Texture::Decode(reply.Body, name);
        engine::LogInfo("TEXTURE loaded from WEB!!!");
    });
}
