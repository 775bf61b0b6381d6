#include "screens/social/war/WarRequest.h"

#include "net/package/VanePackage.h"

PackagePointer WarRequest(const char* type, OrderKind kind) {
    PackagePointer package = VanePackage::Make("play", kind);
    package->AddValue("a", "war");
    package->AddValue("type", type);
    return package;
}
