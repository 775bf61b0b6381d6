# The client finds these pictures and sounds by their bare names, whatever folder or bundle they lie in.
file(GLOB_RECURSE files ${CONTENT}/bundles/cards/* ${CONTENT}/bundles/portraits/* ${CONTENT}/bundles/mapicons/*
     ${CONTENT}/bundles/music/*)
foreach(file ${files})
  get_filename_component(name ${file} NAME_WE)
  if(DEFINED "seen_${name}")
    message(FATAL_ERROR "two files are named ${name}: ${seen_${name}} and ${file}")
  endif()
  set("seen_${name}" ${file})
endforeach()
